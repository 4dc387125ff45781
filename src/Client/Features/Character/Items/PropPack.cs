namespace Orrin.Client.Features.Character;

/// <summary>Values by name, in the order in which they came: what fills the gaps of a skill's description.</summary>
public sealed class PropPack
{
    private bool _sorted;

    public PropPack()
    {
    }

    public PropPack(SkillDescPack row)
    {
        SetPropValue("A", row.strA);
        SetPropValue("B", row.strB);
    }

    public OrderedDictionary<string, object> mProps { get; private set; } = [];

    /// <summary>A name keeps its first value.</summary>
    public void SetPropValue(string strPropKey, object? oValue)
    {
        if (oValue != null)
            mProps.TryAdd(strPropKey, oValue);
    }

    public object? GetPropValue(string strPropKey) => mProps.GetValueOrDefault(strPropKey);

    public bool Contains(string strPropKey) => mProps.ContainsKey(strPropKey);

    /// <summary>Adds the other's numbers to these, which must be of the same types; its other values replace these.</summary>
    public void CombinePack(PropPack? propPack)
    {
        foreach ((string name, object other) in propPack?.mProps.ToArray() ?? [])
        {
            mProps[name] = GetPropValue(name) switch
            {
                short number => (short)(number + (short)other),
                ushort number => (ushort)(number + (ushort)other),
                int number => number + (int)other,
                uint number => number + (uint)other,
                float number => number + (float)other,
                double number => number + (double)other,
                _ => other,
            };
        }
    }

    /// <summary>Orders by name, the first time only.</summary>
    public void Sort()
    {
        if (!_sorted)
            mProps = new(mProps.OrderBy(entry => entry.Key, StringComparer.Ordinal));
        _sorted = true;
    }
}
