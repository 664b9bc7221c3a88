namespace Norvel.Presentation;

/// <summary>The sound effects. The sound file of each effect has the member's name.</summary>
public enum AudioList
{
    NormalClick = 0, NextClick = 1, BackClick = 2, ChangeSkin = 3, ExerciseOpening = 4, ExerciseClosing = 5, MatchItem = 6, WordDragEnd = 7,
    ChapterAccomplishment = 8, CakeMachine = 9, CorrectAnswer = 10, WrongTumbo1 = 11, WrongTumbo2 = 12, WrongTumbo3 = 13, WrongTumbo4 = 14,
    WrongTumbo5 = 15, WrongTumbo6 = 16, MoneyPayment = 17, CorrectAnswerFull = 18, CorrectAnswerQuick = 19, WrongAnswerQuick = 20, MajorButtonClick = 21,

    Star1 = 101, Star2 = 102, Star3 = 103, PopUp = 104, Sleep = 105,
}
