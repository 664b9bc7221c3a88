using Norvel.App;

namespace Norvel.Ui.Keyboard;

public enum KeyType { None = 0, Add = 1, Delete = 2, Close = 3 }

/// <summary>A key of the on-screen keyboard. All keyboards receive each press, but only the open one types.</summary>
public sealed class Key : SceneBehaviour
{
    sealed class Listeners
    {
        public Action<Key>? OnAdd;
        public Action? OnRemove, OnClose;
    }

    static Listeners All => GameHost.Current.Service<Listeners>();

    public static event Action<Key>? OnAdd { add => All.OnAdd += value; remove => All.OnAdd -= value; }
    public static event Action? OnRemove { add => All.OnRemove += value; remove => All.OnRemove -= value; }
    public static event Action? OnClose { add => All.OnClose += value; remove => All.OnClose -= value; }

    public KeyType keyType;
    public Text? text;
    public Button button = null!;

    /// <summary>The character that the key types. Signs of arithmetic are shown as in handwriting, but stored as typed on a keyboard.</summary>
    public char TextValue => text!.Value[0] switch { '×' => '*', '−' => '-', var sign => sign };

    public void Initialize() => button.OnClick += ButtonClicked;

    public void ButtonClicked()
    {
        switch (keyType)
        {
            case KeyType.Delete: All.OnRemove?.Invoke(); break;
            case KeyType.Close: All.OnClose?.Invoke(); break;
            default: All.OnAdd?.Invoke(this); break;
        }
    }

    public override void ReleaseReferences() => text = null;
}
