-- A message that was long on its way and sent again meanwhile was stored twice.
CREATE TABLE IF NOT EXISTS arrivals (
    conversationId INTEGER NOT NULL REFERENCES conversations ON DELETE CASCADE, number TEXT NOT NULL, PRIMARY KEY (conversationId, number)) WITHOUT ROWID;
