/*
 * Carries out what follows from a new name, level, guild, team or VIP level. The name and level
 * handlers save the old value, let the base class take over the new one, and then compare the two,
 * so the saving has to stay before the base call.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;
using Orrin.Engine.Platform;

namespace Orrin.Client.Role;

/// <summary>The role's level, VIP level, nation and guild.</summary>
public partial class CRoleObject
{
    public int lastLv;

    public int VipLevel => vipLevel;

    protected override void OnPropNameChange(string propName)
    {
        string formerName = Name;
        base.OnPropNameChange(propName);
        if (formerName.Length > 0 && formerName != Name)
            Preferences.CopyToNewName(formerName, Name);
        BlackNameInfo.setInit(Name);
    }

    protected override void OnPropLevelChange(string propName)
    {
        int oldLevel = mLevel;
        base.OnPropLevelChange(propName);
        // An old level of 0 counts as no level yet: 0 to 30 skips the check, while 30 to 31 makes
        // it.
        if (oldLevel > 0 && mLevel > oldLevel && !DLCManager.CanRoleContinueGame(mLevel))
            DLCManager.CheckAndUpdate(mLevel);
        lastLv = mLevel;
        // Tests the level reached, not the step to it, so a role without a nation gets the offer
        // again at later level changes.
        if (ObjectManager.mRole == this && Nation == 0 && mLevel >= GameConfigManager.GetIntVal("CampLevel"))
            Get<Citizenship>().OfferChoice();
    }

    protected override void Upgrade() => Moments.ShowLevel(IntOf(ObjPropDefine.PropLevel, 0));

    protected override void OnPropGuildNameChange(string propName)
    {
        base.OnPropGuildNameChange(propName);
        if (GuildName.Length > 0)
            GuildLife.OnLogicQueryGuildInfo();
        else
            Get<TimedActivities>().Release(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK);
    }

    protected override void OnPropTeamIDChange(string propName) => Read(ObjPropDefine.PropTeamID, ref teamID);

    private void OnPropVipLevelChange() => Read(ObjPropDefine.PropVipLevel, ref _vipLevel);
}
