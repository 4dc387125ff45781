using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>
/// Reads the values of a custom message one after the other. Throws if a value is missing or has the wrong type, which ends the handling
/// and is logged. Reading a missing value from the list itself would return 0, which a handler could take for "success" or "none left".
/// </summary>
public sealed class MessageValues(ValueList args, int start = 0)
{
    private int _nextIndex = start;

    /// <summary>All values, for handlers that need the whole message.</summary>
    public ValueList All => args;

    public bool HasMore => _nextIndex < args.GetCount();

    /// <summary>The number of values that weren't read yet.</summary>
    public int RemainingCount => args.GetCount() - _nextIndex;

    public int Int() => args.GetInt32(TakeIndex());

    /// <summary>
    /// A number that says how often something is repeated. Throws if it is out of range, so that a wrong value can't freeze the game.
    /// </summary>
    public int Count(int min, int max) => Int() is var count && count >= min && count <= max ? count
        : throw new FormatException($"{count} is no count from {min} to {max}.");

    public long Long() => args.GetInt64(TakeIndex());

    public float Float() => args.GetFloat(TakeIndex());

    public string Text() => args.GetString(TakeIndex());

    /// <summary>A name or another text written by a person. Some messages send these as plain texts.</summary>
    public string WideText() => args.GetString(TakeIndex());

    public ObjectID Identity() => args.GetObject(TakeIndex());

    /// <summary>
    /// A value of any type as a text. Formatting tags in a wide text are shown as written, since a player may have typed them.
    /// </summary>
    public string AnyText()
    {
        int index = TakeIndex();
        string text = UtilTools.GetVarList(args, index);
        return args.GetValue(index) is WideStrValue ? Engine.Windows.Text.Escape(text) : text;
    }

    /// <summary>Skips a value of any type.</summary>
    public MessageValues Skip()
    {
        TakeIndex();
        return this;
    }

    /// <summary>
    /// A list: its length, followed by the entries. Throws if there are fewer entries, so that a wrong length can't freeze the game.
    /// </summary>
    public List<T> List<T>(Func<T> readEntry)
    {
        var entries = new List<T>();
        for (int remaining = Int(); remaining > 0; remaining--)
            entries.Add(HasMore ? readEntry() : throw TooShort());
        return entries;
    }

    /// <summary>Entries up to the end of the message. Each is read when it is needed.</summary>
    public IEnumerable<T> Rest<T>(Func<T> readEntry)
    {
        while (HasMore)
            yield return readEntry();
    }

    private int TakeIndex() => HasMore ? _nextIndex++ : throw TooShort();

    private FormatException TooShort() => new($"The message ends after {args.GetCount()} values.");
}
