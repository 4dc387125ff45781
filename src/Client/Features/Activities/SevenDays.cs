using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The aims of the first seven days.</summary>
public sealed class SevenDays : RoleFeature
{
    public readonly SevenDayRecordData sevenDayRecordData = new();

    /// <summary>The stars that the player has earned.</summary>
    public int SevenDayObjStarNum => Role.IntOf(ObjPropDefine.SevenDayObjStarNum, 0);

    /// <summary>A bit for each chest that was opened.</summary>
    public int SevenDayObjStarAward => Role.IntOf(ObjPropDefine.SevenDayObjStarAward, 0);

    public int SevenDayGiftAward => Role.IntOf(ObjPropDefine.SevenDayGiftAward, 0);

    public override void OnEnter() => Mirror(sevenDayRecordData);
}
