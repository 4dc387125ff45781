using System.Linq;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>Something whose properties and records clients hold a copy of. Whatever changes here, changes there.</summary>
public abstract class Replica
{
    private readonly OrderedDictionary<string, object> _properties = [];
    private readonly OrderedDictionary<string, Record> _records = [];

    internal Replica(Descriptions descriptions, int kind)
    {
        Descriptions = descriptions;
        Kind = kind;
    }

    public abstract ObjectID Id { get; }

    internal Descriptions Descriptions { get; }

    /// <summary>One of <see cref="Framework.Objects.EmObjectFlag"/>: what the identity means.</summary>
    internal int Kind { get; }

    internal IReadOnlyDictionary<string, object> Properties => _properties;

    /// <summary>The records that clients need to hear of: one without rows is the same to them as none.</summary>
    internal IEnumerable<Record> Records => _records.Values.Where(record => record.Count > 0);

    internal IReadOnlyCollection<Record> AllRecords => _records.Values;

    /// <summary>Whether clients may hold a copy now. Otherwise no message needs to be made.</summary>
    internal virtual bool IsShown => true;

    /// <summary>The property's value, or the given one while it has none or one of another type.</summary>
    public T Get<T>(string property, T fallback) => _properties.GetValueOrDefault(property) is T value ? value : fallback;

    public bool Has(string property) => _properties.ContainsKey(property);

    /// <summary>
    /// Sets a property. The first value that any object gives it settles its type; plain numbers and texts then fit themselves in.
    /// </summary>
    public void Set(string property, object value)
    {
        object fitting = Descriptions.FitProperty(property, value);
        if (_properties.TryGetValue(property, out object? old) && old.Equals(fitting))
            return;
        _properties[property] = fitting;
        if (IsShown)
            Tell(ServerMessages.Property(this, property));
        OnChanged(property);
    }

    /// <summary>The record of that name, which is empty at first.</summary>
    public Record Record(string name)
    {
        if (!_records.TryGetValue(name, out Record? record))
            _records.Add(name, record = new Record(this, name));
        return record;
    }

    /// <summary>Sends all rows, which don't come with the object itself.</summary>
    internal void TellAllRows()
    {
        foreach (Record record in Records)
            TellOfRecords(ServerMessages.RecordRows(this, record, 0, record.Count));
    }

    /// <summary>Sends to everybody who holds a copy.</summary>
    internal abstract void Tell(byte[] message);

    /// <summary>The property or record of that name has changed.</summary>
    private protected virtual void OnChanged(string name)
    {
    }

    /// <summary>Sends to those who also hold copies of the records.</summary>
    internal virtual void TellOfRecords(byte[] message) => Tell(message);

    internal void RecordChanged(Record record, Func<byte[]> message)
    {
        record.HasChanged = true;
        if (IsShown)
            TellOfRecords(message());
        OnChanged(record.Name);
    }
}
