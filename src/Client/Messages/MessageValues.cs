using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>
/// Reads the values of a custom message one after the other. The list itself answers zero for what a message lacks; this raises an error
/// instead, as for a value of another kind, so that a short message is logged and never taken for "success" or "none left".
/// </summary>
public sealed class MessageValues(ValueList args, int start = 0)
{
    private int _next = start;

    /// <summary>All values, for who keeps or passes on the whole message.</summary>
    public ValueList All => args;

    public bool HasMore => _next < args.GetCount();

    /// <summary>How many values are still to come.</summary>
    public int Left => args.GetCount() - _next;

    public int Int() => args.GetInt32(Take());

    /// <summary>
    /// A number that says how often something is done. One beyond these bounds raises an error, before it keeps the game busy.
    /// </summary>
    public int Count(int least, int most) => Int() is var count && count >= least && count <= most ? count
        : throw new FormatException($"{count} is no count from {least} to {most}.");

    public long Long() => args.GetInt64(Take());

    public float Float() => args.GetFloat(Take());

    public string Text() => args.GetString(Take());

    /// <summary>A name, or whatever else people write. Some messages bring it as plain text.</summary>
    public string WideText() => args.GetString(Take());

    public ObjectID Identity() => args.GetObject(Take());

    /// <summary>A value of any kind as it is written. What a player may have written shows as words, whatever tags are in it.</summary>
    public string AnyText()
    {
        int index = Take();
        string text = UtilTools.GetVarList(args, index);
        return args.GetValue(index) is WideStrValue ? Engine.Windows.Text.Escape(text) : text;
    }

    /// <summary>Passes over a value of any kind.</summary>
    public MessageValues Skip()
    {
        Take();
        return this;
    }

    /// <summary>
    /// A count, and then that many entries. No count is believed beyond the end of the message, whatever an entry does without.
    /// </summary>
    public List<T> List<T>(Func<T> readEntry)
    {
        var entries = new List<T>();
        for (int left = Int(); left > 0; left--)
            entries.Add(HasMore ? readEntry() : throw TooShort());
        return entries;
    }

    /// <summary>Entries that go on until the message ends, each read when its turn comes.</summary>
    public IEnumerable<T> Rest<T>(Func<T> readEntry)
    {
        while (HasMore)
            yield return readEntry();
    }

    private int Take() => HasMore ? _next++ : throw TooShort();

    private FormatException TooShort() => new($"The message ends after {args.GetCount()} values.");
}
