using Orrin.Client.Features.Partners;

namespace Orrin.Client.Features.Character;

/// <summary>A partner of another player.</summary>
public sealed class ThirdPartnerInfo : PartnerDataViewObjectServerItem
{
    /// <summary>The ids of the partner's talents.</summary>
    public string[] gifts = [.. Enumerable.Repeat("", 8)];

    /// <summary>The levels of its skills by their ids.</summary>
    public Dictionary<string, int> skilllDic { get; } = [];
}
