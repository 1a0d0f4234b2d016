"""Makes an update out of two versions of res/, and signs it.

    python3 tools/update.py KEY.pem OLD_RES NEW_RES OUT [COUNTER]

OUT is the folder that the update host serves as /update/. The private key comes from `openssl genpkey -algorithm ed25519 -out KEY.pem`;
its public half, which this prints, belongs into client.json as updateKey. Old clients accept only what that key has signed.
"""
import hashlib
import json
import subprocess
import sys
import tempfile
import zipfile
from pathlib import Path

DATA = '.csv .json .xml .plist .png .jpg .fnt .tmx .ttf .txt .ogg .mp3 .wav'.split()   # the client takes nothing else
LONGEST = 256 << 20


def openssl(*args, text=b''):
    with tempfile.NamedTemporaryFile() as file:
        file.write(text)
        file.flush()
        return subprocess.run(['openssl', *args] + (['-in', file.name] if text else []), check=True, capture_output=True).stdout


def main(key, old, new, out, counter='0'):
    old, new, out = Path(old), Path(new), Path(out)
    before, after = (json.loads((res / 'client.json').read_text())['version'] for res in (old, new))
    name = f'{before}_{after}_{counter}.zip'
    archive = out / after / name
    archive.parent.mkdir(parents=True, exist_ok=True)
    with zipfile.ZipFile(archive, 'w', zipfile.ZIP_DEFLATED) as zip:
        for file in sorted(new.rglob('*')):
            path = file.relative_to(new)
            same = (old / path).is_file() and (old / path).read_bytes() == file.read_bytes()
            if file.suffix in DATA and not same:
                zip.write(file, f'res/{path}')
    if archive.stat().st_size > LONGEST:
        archive.unlink()
        sys.exit(f'{name} would be longer than {LONGEST >> 20} MB, which no client takes: make a new package of it')
    said = f'{name} {hashlib.sha256(archive.read_bytes()).hexdigest()}'
    signature = openssl('pkeyutl', '-sign', '-rawin', '-inkey', key, text=said.encode()).hex()
    versions = out / 'version.html'
    others = [line for line in versions.read_text().splitlines() if not line.startswith(name)] if versions.exists() else []
    versions.write_text('\n'.join([*others, f'{said} {signature}']) + '\n')
    print(f'{archive}\nupdateKey: {openssl("pkey", "-in", key, "-pubout", "-outform", "DER")[-32:].hex()}')


main(*sys.argv[1:]) if 5 <= len(sys.argv) <= 6 else sys.exit(__doc__)
