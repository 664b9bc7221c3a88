namespace Norvel.Pupil.Pet;

/// <summary>All animations of the pet. Their numbers must not change.</summary>
public enum TumboAnimationKey
{
    Idle = 0,
    HappyIdle = 1,
    SadIdle = 2,
    HappyInteraction = 3,
    SadInteraction = 4,
    Smile = 5,
    CorrectAnswer = 6,
    WrongAnswer = 7,
    Bite = 8,
    Chew = 9,
    Eat = 10,
    Reset = 11,
    Default = 12
}
