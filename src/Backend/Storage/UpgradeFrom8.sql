-- What was created while its answer got lost was there twice.
CREATE TABLE IF NOT EXISTS creations (
    accountId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL, recordId INTEGER NOT NULL, PRIMARY KEY (accountId, number)) WITHOUT ROWID;
-- What pupils had reached was counted anew from their results each time.
INSERT OR IGNORE INTO reached (pupilId) SELECT pupilId FROM counters;
UPDATE scores SET id = id;
UPDATE reached SET olderChapters = (SELECT finishedChapters FROM counters WHERE counters.pupilId = reached.pupilId)
    - (SELECT count(*) FROM finishedChapters WHERE finishedChapters.pupilId = reached.pupilId);
-- The numbers of payments stood among those of reports, and what was taken back before it had come left less than nothing.
INSERT INTO payments (pupilId, number, isVoid) SELECT pupilId, number, 0 FROM reports WHERE donuts + cakes + coins + addedTime = 0;
UPDATE counters SET donuts = max(0, donuts), cakes = max(0, cakes), coins = max(0, coins);
-- Results went with their exercise.
CREATE TABLE keptScores (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL,
    time INTEGER NOT NULL, isDone INTEGER NOT NULL, totalMistakes INTEGER NOT NULL, stars INTEGER NOT NULL, canUpdate INTEGER NOT NULL,
    attemptTime INTEGER NOT NULL, attemptMistakes INTEGER NOT NULL, initialStatus INTEGER NOT NULL, nextTimeResetAt TEXT NOT NULL,
    finishedAt TEXT NOT NULL, UNIQUE (pupilId, exerciseId));
INSERT INTO keptScores SELECT * FROM scores;
DROP TABLE scores;
ALTER TABLE keptScores RENAME TO scores;
-- Once a year was chosen, nobody was ever asked about the next one.
ALTER TABLE users ADD COLUMN yearChosenAt TEXT NOT NULL DEFAULT '';
UPDATE users SET yearChosenAt = createdAt WHERE isUpdated;
ALTER TABLE users DROP COLUMN isUpdated;
ALTER TABLE users DROP COLUMN levelUpdated;
-- One change by staff kept the whole course as it was. These are the prints of all levels, subjects and chapters that came with earlier programs.
ALTER TABLE course ADD COLUMN edition INTEGER NOT NULL DEFAULT 0;
ALTER TABLE icons ADD COLUMN picture TEXT NOT NULL DEFAULT '';
INSERT INTO shipped SELECT kind.key, record.key, print.value FROM json_each('{
    "levels": {
        "3": ["9fd694e8c14c"], "5": ["a163a16c6b72"], "90": ["eb359ca3011e"]
    },
    "subjects": {
        "1": ["5ad04625f889"], "10": ["05f82c9d0b39"], "15": ["c6d8683865b7"], "20": ["ccdf0fcee1fd", "f432d9f8c602"], "30": ["77fe9915980e", "94b51eb32f25"], "40":
        ["64d7d6cd2edd", "7586e5550f2b"], "50": ["1e30b55baf9a", "4a6cf0184d1b"], "60": ["6f58e0bd541d", "bcf76fbbadec"]
    },
    "chapters": {
        "301": ["a16d0d7059c0"], "302": ["c286fbd1a622"], "303": ["faef4bb99d22"], "304": ["c8d0a9a4e356"], "305": ["71e83734d680"], "306": ["48a77e325411",
        "48f4d47cc8b1"], "307": ["28d0adc0ea23", "4bb21f0bdaff"], "308": ["5098ca33c8c9", "5328ade08cc5"], "309": ["ddfbcdd58bdf"], "310": ["106218110a51"], "311":
        ["30188772b34f"], "312": ["1500c297d660", "7b59eed57299", "9304eabf304e", "bdbf8998c76a"], "313": ["3241b02a1c7c", "f93415408623"], "314": ["b036e746479a",
        "f4d6b9fcb3be"], "315": ["b4401d19359b", "e906657fe040"], "316": ["381e203cb3a3", "ffde6b1426c4"], "317": ["3f26665d3940", "aff46db25fa6"], "318":
        ["60c73b160049", "faca0db29f26"], "321": ["966c691c750e"], "322": ["2174af2d61d5"], "323": ["e5c713595041"], "324": ["75bf2336796b"], "325":
        ["c6dcee98e2ef"], "326": ["4dfd04a7095d", "50fa986ee615", "ae77da8cdbdd", "bbcca4549221"], "327": ["6a7a3f1041ec", "cdbeb09b8e73"], "329": ["480d85b5776c",
        "e50f4123316d"], "330": ["8533842f5c4b", "898f8cb62810", "c435c8dad343"], "331": ["12e36085bc2a", "1fed80c7dd42", "d83e7032a526"], "332": ["45c07b8a747d",
        "4c3fd7d3f21b", "a917c9640206"], "333": ["19d5c7707462", "860f50a3d7c1", "d70b96ecd553"], "334": ["489bbb7aa4f3", "74fe20bfaa15", "e5b06ea3a8f7"], "335":
        ["11a68a4e3cf7", "213666978c3f", "87e82e2289fe"], "341": ["7f79f21946e3", "c361ed6dafb4"], "342": ["e26aaffb4a1c", "f0b851c5e1fb"], "343": ["3d35f0a64f17",
        "62ef296d98fb"], "344": ["579de9dd2696", "68cdc594dcd9"], "345": ["203721ba4fe7", "562081e90875", "80556751373b", "b1cae1e75e99"], "346": ["4db0255a2129",
        "ead5f50791bb", "ec448238a522"], "347": ["103b023d6644", "38afb78697cf", "d9428532c873"], "348": ["19cdadbfbaae", "7867aa6e782f", "b5b8794f7dfa",
        "df4752e35285"], "349": ["0b6fec3ae5df", "2e31b5f80864", "319ec1e367f2"], "350": ["037e3e92ffc4", "4da53a8043ba", "b87029bc9077"], "351": ["5eba29e40498",
        "68f4e586bc51", "962d5a5413bb"], "361": ["45bdaf956643"], "362": ["83c3ff8fb98a"], "363": ["69641667ccd1"], "364": ["b15bceecdf34"], "365":
        ["0240d93b56ec"], "371": ["46c3b85f2e64", "7ab33ba70775"], "372": ["827b2e72dda6", "af44305ad1a9"], "373": ["309780069c96", "366ab66ef43c"], "374":
        ["8fc79b1881d7", "e09a324c3ed5"], "375": ["7ed59b694fd6", "99b2073c398e"], "376": ["95aa01dda60d", "e3c5ddcc5cc8"], "381": ["92e7bdb94339", "fcbf67e6cb50"],
        "391": ["24f80d7426ca", "4fadfa3deb87"], "395": ["b8d60e0ad83b", "c54cd30e7c42"], "501": ["db5535ac4b2a"], "502": ["ac50f2e3a188"], "503": ["2fe7b9b91229",
        "5b6f1ea09b0f", "6b7895c397fa"], "504": ["14aee1de6c89", "fbec693b6a18"], "505": ["3c53c4e106e2", "838d912ae131"], "506": ["09191ce3e12e", "b26ccc3c6ef1"],
        "507": ["114dd358b982", "3ead8cd55c8f"], "508": ["b3504dbe7274", "d1c8fc2fdb1e"], "521": ["1c3707c2e6ef", "90f04e0d70a6"], "522": ["3d348a0f26e7",
        "599f908542b1", "6f6fc32d7a8b", "cf4214ec6a18"], "523": ["a2e5ebbbd0e2", "b6505d5c0044"], "524": ["313637b72188", "de85796de133"], "525": ["a42e06710195",
        "e1552437b4f9"], "526": ["0c0c88419286", "19de18f7eece"], "527": ["08ea1374f3ab", "afcfcf2450bb"], "528": ["0e1ee01ce0e4", "47dfc8f0540a"], "541":
        ["a8476578c353", "abffa37bc03b"], "542": ["9e5665ebe540", "b56ad18875c2"], "543": ["38350095d4db", "519b36df802c", "c02a8c908006", "d97c648cecee",
        "fe41542caeaa"], "544": ["1b38e80b6f2e", "5ef5aac6b710", "d5235e32e72e"], "545": ["3a0a981a37f2", "5bfd356389db", "9bed288eabee"], "546": ["4877235d7ad8",
        "b1f49db0f1ed", "e17d6f450228"], "547": ["0720451420f0", "b57bb110cd69", "f3fa7730d364"], "548": ["96c4e2549f88", "9b5c96ba7cf1", "b374c4fa50ff"], "561":
        ["67e3d8ab1977"], "562": ["0dfd6c699be8", "2f0645466496", "53100720ef80", "61239ea4bb32", "7222ffc46589", "74856ac7953f", "afba247751dc", "f938bd39f820"],
        "563": ["5cde341e45b4", "685c5e207f6e", "8fcf9325abc3", "b6575cf26ac7", "df05ada1cdf1", "e034346aa3dc"], "564": ["1a79899128f0", "6c234973f6e9",
        "918fae599e2b", "b84b85e7ae26", "d46b485ccb86"], "565": ["3cb358a2ed30", "892a095bc2fb", "ba62740ae7c1", "e85150c7f42d"], "566": ["3745ff2cc307",
        "5e71a9236386", "76fb5dc87542", "f5b2117462f4"], "567": ["26aeb6be292e", "432827c4d3d6", "cd7f7d564aeb", "db753d3edcf7"], "568": ["1b4bf107fb67",
        "46ad39cfcbc5", "4ed451458e22", "ce4a8255c2b5"], "569": ["379b6804ffc1", "69d895be024a", "a378bead4784", "e672e31f036b"], "571": ["2270ec1c9d5c",
        "8c9ddf6698bf"], "572": ["2d4905c9d853", "9555682db144"], "573": ["f6a96d6b5f61", "fb6438524ea6"], "574": ["04f0d210979e", "b7b309b2bc3a"], "581":
        ["1ded601e2105", "a392059ba815"], "591": ["2d7fe382bc31", "c258c41f91a4"], "595": ["23785ce7932f", "6778caad40c9"], "901": ["3a3245ebd70c"]
    }
}') AS kind, json_each(kind.value) AS record, json_each(record.value) AS print;
