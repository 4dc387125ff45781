using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>
/// A key with a function in the game. Declare it in a static field of the class that reacts to it. Labels of buttons and the list of keys
/// find it by themselves.
/// </summary>
public sealed class GameKey
{
    private static GameKey[]? s_all;

    private readonly Key[] _keys;
    private readonly Key _defaultKey;

    /// <param name="name">The name in layouts and in the player's settings.</param>
    /// <param name="description">Describes the function in the list of keys, for example "gets on the mount".</param>
    /// <param name="keys">The default key, then additional keys, which the player can't change.</param>
    public GameKey(string name, string description, params Key[] keys)
    {
        (Name, Description, _keys, _defaultKey) = (name, description, keys, keys[0]);
        _keys[0] = (Key)Preferences.GetInt(PreferenceName, (int)keys[0]);
    }

    /// <summary>The keys of one class are next to each other.</summary>
    public static IReadOnlyList<GameKey> All => s_all ??= ResolveConflicts([.. StaticFields.ValuesOf<GameKey>()]);

    /// <summary>Raised when the key of a function has been set.</summary>
    public static Listeners<GameKey> Changed { get; } = new();

    public string Name { get; }

    public string Description { get; }

    /// <summary>The main key, which labels show.</summary>
    public Key Key
    {
        get => _keys[0];
        set
        {
            _keys[0] = value;
            Preferences.Set(PreferenceName, (int)value);
            Changed.Raise(this);
        }
    }

    /// <summary>The label of the key on the player's keyboard.</summary>
    public string Label => World.Current.Input.Device.LabelOf(Key) ?? Key switch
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

    public void Reset() => Key = _defaultKey;

    /// <summary>Whether this is one of the additional keys, which the player can't change.</summary>
    public bool IsExtraKey(Key key) => Array.IndexOf(_keys, key, 1) >= 0;

    /// <summary>
    /// Prevents conflicts after an update. If a new function has a default key that the player has chosen for another one, the new function
    /// gets no key.
    /// </summary>
    public static GameKey[] ResolveConflicts(GameKey[] all)
    {
        foreach (var key in all)
            if (key.Key == key._defaultKey && Array.Exists(all, other => other.Key == key.Key && other.Key != other._defaultKey))
                key._keys[0] = Key.None;
        return all;
    }

    private string PreferenceName => $"Key.{Name}";

    public static GameKey? Find(string name) => All.FirstOrDefault(key => key.Name == name);
}
