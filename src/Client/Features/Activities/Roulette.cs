/*
 * Offers four roulette properties of the role as plain values and pairs them with listener lists.
 * OnEnter ties the properties to their lists, so views listen here and read the new value from the
 * feature they are handed. A higher level also brings up a notice before its listeners run.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Activities;

public sealed class Roulette : RoleFeature
{
    public Listeners<Roulette> rouletteFreeCallback { get; } = new();
    public Listeners<Roulette> rouletteCountDownCallback { get; } = new();
    public Listeners<Roulette> rouletteTotalNumUpdateCallback { get; } = new();
    public Listeners<Roulette> rouletteLevelUpdateCallback { get; } = new();

    public int rouletteFreeNum => Role.IntOf(ObjPropDefine.RouletteNum, 0);

    public long rouletteLastTime => Role.LongOf(ObjPropDefine.RouletteLastTime);

    public int rouletteDayTotalNum => Role.IntOf(ObjPropDefine.RouletteDayMax, 0);

    public int rouletteLevel => Role.IntOf(ObjPropDefine.RouletteLevel, 0);

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, OnResceiveRouletteResultMsg);
        Follow(ObjPropDefine.RouletteNum, () => rouletteFreeCallback.Raise(this));
        Follow(ObjPropDefine.RouletteLastTime, () => rouletteCountDownCallback.Raise(this));
        Follow(ObjPropDefine.RouletteDayMax, () => rouletteTotalNumUpdateCallback.Raise(this));
        Follow(ObjPropDefine.RouletteLevel, OnRouletteLevelUpdate);
    }

    private void OnRouletteLevelUpdate()
    {
        // The last announced level is stored under the role's name, so roles on one device do not
        // share it. With nothing stored, level 1 is silent and level 2 is announced and stored. A
        // fall leaves the stored value, so regaining 2 is silent too.
        string lastShown = Role.Name + "RouletteLevel";
        if (rouletteLevel > Preferences.GetInt(lastShown, 1))
        {
            SystemText.ShowMsgTips(string.Format(TextManager.GetUIString("DailyTurntablePanel_AwardsLevelUp"), rouletteLevel));
            UIManager.CreatePanel("RouletteLevelUpPanel", true, rouletteLevel);
            Preferences.Set(lastShown, rouletteLevel);
        }
        rouletteLevelUpdateCallback.Raise(this);
    }

    private void OnResceiveRouletteResultMsg(MessageValues read) => Unbuilt.Here();
}
