namespace Norvel.Editor.Fields;

/// <summary>The events for changes in a field. The sender is the field, the parameter the new value.</summary>
public enum QuizFieldEvents
{
    OnUpdate = 0,
    OnRemoved = 1,
    OnAddChild = 2,
    OnTextAChanged = 3,
    OnTextBChanged = 4,
    OnSpriteAChanged = 5,
    OnSpriteBChanged = 6,
    OnToggleAChanged = 7,
    OnToggleBChanged = 8,
}
