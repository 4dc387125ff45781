using System.Linq;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>An object with properties and records. Changing them also updates the copies that clients hold.</summary>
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

    /// <summary>The kind of object, one of <see cref="Framework.Objects.EmObjectFlag"/>.</summary>
    internal int Kind { get; }

    internal IReadOnlyDictionary<string, object> Properties => _properties;

    /// <summary>The records that have rows.</summary>
    internal IEnumerable<Record> Records => _records.Values.Where(record => record.Count > 0);

    internal IReadOnlyCollection<Record> AllRecords => _records.Values;

    /// <summary>Whether any client may hold a copy at the moment.</summary>
    internal virtual bool IsShown => true;

    /// <summary>The value of a property, or <paramref name="defaultValue"/> if it has none or one of another type.</summary>
    public T Get<T>(string property, T defaultValue) => _properties.GetValueOrDefault(property) is T value ? value : defaultValue;

    public bool Has(string property) => _properties.ContainsKey(property);

    /// <summary>Sets a property. The value must fit the property's type: see <see cref="Descriptions"/>.</summary>
    public void Set(string property, object value)
    {
        object converted = Descriptions.FitProperty(property, value);
        if (_properties.TryGetValue(property, out object? old) && old.Equals(converted))
            return;
        _properties[property] = converted;
        if (IsShown)
            Broadcast(ServerMessages.Property(this, property));
        OnChanged(property);
    }

    /// <summary>The record with this name. It is made at the first call.</summary>
    public Record Record(string name)
    {
        if (!_records.TryGetValue(name, out Record? record))
            _records.Add(name, record = new Record(this, name));
        return record;
    }

    /// <summary>Sends all rows, since messages about the object itself don't contain them.</summary>
    internal void SendRecords()
    {
        foreach (Record record in Records)
            BroadcastRecordChange(ServerMessages.RecordRows(this, record, 0, record.Count));
    }

    /// <summary>Sends a message to the clients that hold a copy.</summary>
    internal abstract void Broadcast(byte[] message);

    /// <summary>Called when the property or record with this name has changed.</summary>
    private protected virtual void OnChanged(string name)
    {
    }

    /// <summary>Sends a message to all clients that hold a copy of the records.</summary>
    internal virtual void BroadcastRecordChange(byte[] message) => Broadcast(message);

    internal void RecordChanged(Record record, Func<byte[]> message)
    {
        record.HasChanged = true;
        if (IsShown)
            BroadcastRecordChange(message());
        OnChanged(record.Name);
    }
}
