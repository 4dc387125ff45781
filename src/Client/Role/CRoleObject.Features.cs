using Orrin.Client.Features.Battles;

namespace Orrin.Client.Role;

/// <summary>The features of the role, each in a class of its own.</summary>
public partial class CRoleObject
{
    private static readonly Type[] s_features =
        [.. typeof(RoleFeature).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(RoleFeature)) && !type.IsAbstract)
            .OrderBy(type => type.Name, StringComparer.Ordinal)];

    private readonly OrderedDictionary<Type, RoleFeature> _features = [];
    private readonly List<BattleFeature> _battles;

    public CRoleObject()
    {
        foreach (Type type in s_features)
        {
            var feature = (RoleFeature)Activator.CreateInstance(type)!;
            feature.Role = this;
            _features.Add(type, feature);
        }

        _battles = [.. _features.Values.OfType<BattleFeature>()];
    }

    public IReadOnlyCollection<RoleFeature> Features => _features.Values;

    /// <summary>The battle in whose scene the role is; null outside battles.</summary>
    public BattleFeature? Battle => _battles.Find(static battle => battle.IsInside);

    /// <summary>The role's data and messages of a feature, such as <see cref="Features.Mounts"/>.</summary>
    public T Get<T>() where T : RoleFeature => (T)_features[typeof(T)];
}
