/*
 * Copies four roulette properties of the role into fields and tells the listeners of each through
 * its own delegate. Each handler reads first and calls the delegate last, so a listener that looks
 * at the field finds the new value. The level handler also announces a rise that the preferences
 * don't hold yet.
 */
using Orrin.Engine.Platform;

namespace Orrin.Client.Role;

/// <summary>The roulette.</summary>
public partial class CRoleObject
{
    public int rouletteFreeNum;
    public long rouletteLastTime;
    public int rouletteDayTotalNum;
    public int rouletteLevel;
    public readonly UserDelegate rouletteFreeCallback = new();
    public readonly UserDelegate rouletteCountDownCallback = new();
    public readonly UserDelegate rouletteTotalNumUpdateCallback = new();
    public readonly UserDelegate rouletteLevelUpdateCallback = new();

    private void OnRouletteNumUpdate()
    {
        Read(ObjPropDefine.RouletteNum, ref rouletteFreeNum);
        rouletteFreeCallback.ExecuteCalls();
    }

    private void OnRouletteLastTimeUpdate()
    {
        Read(ObjPropDefine.RouletteLastTime, ref rouletteLastTime);
        rouletteCountDownCallback.ExecuteCalls();
    }

    private void OnRouletteDayMaxUpdate()
    {
        Read(ObjPropDefine.RouletteDayMax, ref rouletteDayTotalNum);
        rouletteTotalNumUpdateCallback.ExecuteCalls();
    }

    private void OnRouletteLevelUpdate()
    {
        Read(ObjPropDefine.RouletteLevel, ref rouletteLevel);
        string lastShown = Name + "RouletteLevel";
        // The last level announced is kept under the role's name and counts as 1 when nothing is
        // stored. With 3 stored, a read of 4 shows the tip and the panel and stores 4; a second
        // read of 4 shows nothing.
        if (rouletteLevel > Preferences.GetInt(lastShown, 1))
        {
            SystemText.ShowMsgTips(string.Format(TextManager.GetUIString("DailyTurntablePanel_AwardsLevelUp"), rouletteLevel));
            UIManager.CreatePanel("RouletteLevelUpPanel", true, rouletteLevel);
            Preferences.Set(lastShown, rouletteLevel);
        }
        rouletteLevelUpdateCallback.ExecuteCalls();
    }
}
