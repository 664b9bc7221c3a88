-- Schema.sql creates knownDevices again in its new form, and pushTokens in place of devices. Both fill again as devices sign in and subscribe to messages.
-- After an upgrade from an earlier version, some of these don't exist yet.
DROP TABLE IF EXISTS knownDevices;
DROP TABLE IF EXISTS devices;
DROP TRIGGER IF EXISTS examStored;
-- Authors may have moved an exam to a type for lessons, which then counted as one for exams. The chapters of the course have ids below 1000.
DELETE FROM examTypes WHERE chapterTypeId NOT IN (SELECT chapterTypeId FROM chapters WHERE chapterCategory = 2 AND id < 1000);
