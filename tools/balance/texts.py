"""text_cn: a row for every text, with the Chinese where there is one."""
from table import read, write

CHINESE = {"11.0": "每日补给"}
write("text_cn", "id:text cn:text", [[key, CHINESE.get(key, "-1")] for key in read("text_en")])
