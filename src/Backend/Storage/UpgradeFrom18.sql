-- Schema.sql creates this view again in its new form.
DROP VIEW playable;
