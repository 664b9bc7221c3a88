-- A chapter counted as in use as long as whoever had opened it was heard anywhere.
DROP TABLE openings;
-- An exercise counted whose questions have no fields: no pupil saw it, and nobody could finish its chapter.
DROP VIEW playable;
