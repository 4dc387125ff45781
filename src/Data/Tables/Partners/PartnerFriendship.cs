using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A step of the friendship with a partner. The steps of a partner are adjacent rows in ascending order.</summary>
public class PartnerFriendshipTpl : ITemplate<string>
{
    public int ID { get; set; }
    [KeyOf(typeof(PartnerMainData))] public string PartnerID { get; set; } = "";
    public int LowerLimit { get; set; }

    /// <summary>The last value of the step; -1 for the last step.</summary>
    public int UpperLimit { get; set; }
    [KeyOf(typeof(PartnerAddPackageData))] public int MasterPackage { get; set; }

    public string GetKey() => $"{PartnerID}_{LowerLimit}";
}

[Asset("PartnerFriendship")]
public class PartnerFriendshipData : TemplateDict<string, PartnerFriendshipTpl>
{
    private const int NoLimit = -1;

    /// <summary>
    /// The step that begins at the value, or null. Also sets the package of the next step: -1 after the last step, unchanged if the row of
    /// the next step is missing.
    /// </summary>
    public PartnerFriendshipTpl? GetInfo(string partnerId, long value, ref int nextPackage)
    {
        if (Find($"{partnerId}_{value}") is not { } step)
            return null;

        if (step.UpperLimit == NoLimit)
            nextPackage = NoLimit;
        else if (Find($"{partnerId}_{step.UpperLimit + 1}") is { } next)
            nextPackage = next.MasterPackage;
        return step;
    }

    /// <summary>As <see cref="GetInfo"/>, for the step in which the value lies.</summary>
    public PartnerFriendshipTpl? GetInfoAt(string partnerId, long value, ref int nextPackage) =>
        data.LastOrDefault(step => step.PartnerID == partnerId && step.LowerLimit <= value) is { } step
            ? GetInfo(partnerId, step.LowerLimit, ref nextPackage)
            : null;

    /// <summary>The last step of a partner.</summary>
    public PartnerFriendshipTpl? GetMaxInfo(string partnerId) =>
        data.SkipWhile(step => step.PartnerID != partnerId).TakeWhile(step => step.PartnerID == partnerId).LastOrDefault();
}
