namespace Orrin.Client.Features.Character;

/// <summary>Named values, such as those for a skill's description.</summary>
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

    /// <summary>Keeps the first value of a name.</summary>
    public void SetPropValue(string strPropKey, object? oValue)
    {
        if (oValue != null)
            mProps.TryAdd(strPropKey, oValue);
    }

    public object? GetPropValue(string strPropKey) => mProps.GetValueOrDefault(strPropKey);

    public bool Contains(string strPropKey) => mProps.ContainsKey(strPropKey);

    /// <summary>Numbers with the same name must have the same type.</summary>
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

    /// <summary>Sorts by name, but only once.</summary>
    public void Sort()
    {
        if (!_sorted)
            mProps = new(mProps.OrderBy(entry => entry.Key, StringComparer.Ordinal));
        _sorted = true;
    }
}
