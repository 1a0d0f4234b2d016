#pragma once
/// Gives the session what it needs of the client around it: whom to show as waiting or lost, and who learns the
/// server's time.
void joinSession();
