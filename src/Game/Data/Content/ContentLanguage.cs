namespace Norvel.Data;

/// <summary>Languages of chapters and questions. The languages of the program's own texts are numbered differently.</summary>
public enum ContentLanguage { None = 0, Arabic = 1, English = 10, French = 14 }
