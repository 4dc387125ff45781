using System.Linq;
using System.Reflection;

namespace Orrin.Data.Tables;

/// <summary>The amounts of attributes that something grants: a piece of equipment, a level, a title …</summary>
public class PropPackNew : ITemplate<int>
{
    private static readonly OrderedDictionary<string, Column> s_columns =
        new(typeof(PropPackNew).GetProperties()
            .Where(column => column.Name != nameof(ID))
            .Select(column => KeyValuePair.Create(column.Name, Column.Of(column))));

    public int ID { get; set; }
    public int Str { get; set; }
    public int Ing { get; set; }
    public int Dex { get; set; }
    public int Sta { get; set; }
    public int HPAdd { get; set; }
    public int AttackAdd { get; set; }
    public int MinAttackAdd { get; set; }
    public int MaxAttackAdd { get; set; }
    public int DefendAdd { get; set; }
    public int HitAdd { get; set; }
    public int MissAdd { get; set; }
    public int CritAdd { get; set; }
    public int TougAdd { get; set; }
    public float RunSpeedAdd { get; set; }
    public int AttackRate { get; set; }
    public int DefendRate { get; set; }
    public int BreakDefendRate { get; set; }
    public int HPRate { get; set; }
    public int MissRate { get; set; }
    public int HitRate { get; set; }
    public int CritRate { get; set; }
    public int TougRate { get; set; }
    public int HealRate { get; set; }
    public int GaintValAdd { get; set; }
    public int SuckBlood { get; set; }
    public int VersoInjure { get; set; }
    public int IncreaseInjure { get; set; }
    public int ReduceInjure { get; set; }
    public int IncreaseBlood { get; set; }
    public int ReduceCold { get; set; }
    public int IncreaseSkillLevel { get; set; }
    public int CritBaseHarm { get; set; }

    public int GetKey() => ID;

    /// <summary>A new pack with the sums of both; null without a second one.</summary>
    public PropPackNew? CombinePack(PropPackNew? propPack)
    {
        if (propPack is null)
            return null;

        var sum = new PropPackNew();
        sum.Add(this);
        sum.Add(propPack);
        return sum;
    }

    /// <summary>Adds the amounts of another pack to these.</summary>
    public void Add(PropPackNew other)
    {
        foreach (var column in s_columns.Values)
            column.Add(this, other);
    }

    /// <summary>A new pack with each amount multiplied and rounded down.</summary>
    public PropPackNew Times(float factor)
    {
        var pack = new PropPackNew();
        foreach (var (name, amount) in GetPropsList())
            pack.SetAmount(name, MathF.Floor(amount * factor));
        return pack;
    }

    /// <summary>Sets an attribute by its name.</summary>
    public void SetAmount(string name, float amount) => s_columns[name].Set(this, amount);

    /// <summary>An attribute by its name.</summary>
    public float GetAmount(string name) => s_columns[name].Get(this);

    /// <summary>The amounts that aren't zero by their attribute's name, in the order of the columns.</summary>
    public OrderedDictionary<string, float> GetPropsList()
    {
        var amounts = new OrderedDictionary<string, float>();
        foreach (var (name, column) in s_columns)
        {
            if (column.Get(this) is var amount and not 0)
                amounts.Add(name, amount);
        }

        return amounts;
    }

    /// <summary>Accessors for an attribute without reflection, which would be too slow for a server.</summary>
    private sealed record Column(Func<PropPackNew, float> Get, Action<PropPackNew, float> Set, Action<PropPackNew, PropPackNew> Add)
    {
        public static Column Of(PropertyInfo property)
        {
            if (property.PropertyType == typeof(float))
            {
                var (get, set) = Access<float>(property);
                return new(get, set, (pack, other) => set(pack, get(pack) + get(other)));
            }
            else
            {
                var (get, set) = Access<int>(property);
                return new(pack => get(pack),
                    (pack, amount) => set(pack, Convert.ToInt32(amount)), (pack, other) => set(pack, get(pack) + get(other)));
            }
        }

        private static (Func<PropPackNew, T> Get, Action<PropPackNew, T> Set) Access<T>(PropertyInfo property)
            => (property.GetMethod!.CreateDelegate<Func<PropPackNew, T>>(), property.SetMethod!.CreateDelegate<Action<PropPackNew, T>>());
    }
}
