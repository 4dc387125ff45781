using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>
/// A key that does something in the game. Whoever hears it declares it in a static field of his own class, and nowhere else: the labels of
/// buttons follow it, and so does whoever lists or changes the keys.
/// </summary>
public sealed class GameKey
{
    private static GameKey[]? s_all;

    private readonly Key[] _keys;
    private readonly Key _usual;

    /// <param name="name">What layouts and the player's settings call it.</param>
    /// <param name="does">For the list of keys: "gets on the mount".</param>
    /// <param name="keys">The first one is shown, and can be changed.</param>
    public GameKey(string name, string does, params Key[] keys)
    {
        (Name, Does, _keys, _usual) = (name, does, keys, keys[0]);
        _keys[0] = (Key)Preferences.GetInt(Setting, (int)keys[0]);
    }

    /// <summary>Those of all features. What one class hears stays together.</summary>
    public static IReadOnlyList<GameKey> All => s_all ??= Settle([.. Declared.All<GameKey>()]);

    /// <summary>Tells that the player chose another key.</summary>
    public static Listeners<GameKey> Changed { get; } = new();

    public string Name { get; }

    public string Does { get; }

    /// <summary>The key that the player presses for it.</summary>
    public Key Key
    {
        get => _keys[0];
        set
        {
            _keys[0] = value;
            Preferences.Set(Setting, (int)value);
            Changed.Raise(this);
        }
    }

    /// <summary>As it stands on the player's keyboard.</summary>
    public string Label => World.Current.Input.Device.SignOf(Key) ?? Key switch
    {
        Key.None => "",
        Key.LeftShift => "Shift",
        >= Key.D0 and <= Key.D9 => $"{(char)Key}",
        _ => Key.ToString(),
    };

    public bool WasPressed
    {
        get
        {
            foreach (var key in _keys)
                if (key != Key.None && World.Current.Input.WasPressed(key))
                    return true;
            return false;
        }
    }

    public bool IsHeld
    {
        get
        {
            foreach (var key in _keys)
                if (key != Key.None && World.Current.Input.IsHeld(key))
                    return true;
            return false;
        }
    }

    /// <summary>Takes the key that the game came with.</summary>
    public void Reset() => Key = _usual;

    /// <summary>Whether a key does it beside the first, whatever the player chooses for that.</summary>
    public bool Keeps(Key key) => Array.IndexOf(_keys, key, 1) >= 0;

    /// <summary>
    /// What the game brings anew takes no key that the player has chosen for something else: it has none until he gives it one.
    /// </summary>
    public static GameKey[] Settle(GameKey[] all)
    {
        foreach (var key in all)
            if (key.Key == key._usual && Array.Exists(all, other => other.Key == key.Key && other.Key != other._usual))
                key._keys[0] = Key.None;
        return all;
    }

    private string Setting => $"Key.{Name}";

    public static GameKey? Named(string name) => All.FirstOrDefault(key => key.Name == name);
}
