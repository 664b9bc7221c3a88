-- A chapter counted as in use as long as whoever had opened it was heard anywhere.
DROP TABLE openings;
