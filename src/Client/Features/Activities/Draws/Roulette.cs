using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Platform;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The wheel of twelve prizes: which one the role turns, how often it may, and which prizes are gone.</summary>
public sealed class Roulette : RoleFeature
{
    private const int MostPrizes = 100;

    public Listeners<Roulette> rouletteFreeCallback { get; } = new();
    public Listeners<Roulette> rouletteCountDownCallback { get; } = new();
    public Listeners<Roulette> rouletteTotalNumUpdateCallback { get; } = new();
    public Listeners<Roulette> rouletteLevelUpdateCallback { get; } = new();

    /// <summary>A turn has ended, or wasn't allowed.</summary>
    public Listeners<(EmRouletteResult Result, int Place)> rouletteResultCallback { get; } = new();

    public Listeners<Roulette> noUseRouletteAwardCallback { get; } = new();

    /// <summary>All prizes are back.</summary>
    public Listeners<Roulette> rouletteResetCallback { get; } = new();

    /// <summary>The places of those that are gone.</summary>
    public List<int> noUseRouletteAwardList { get; } = [];

    public int rouletteFreeNum => Role.IntOf(ObjPropDefine.RouletteNum, 0);

    /// <summary>When the time began that earns the next free turn, in seconds of the server's clock.</summary>
    public long rouletteLastTime => Role.LongOf(ObjPropDefine.RouletteLastTime);

    /// <summary>The free turns of today.</summary>
    public int rouletteDayTotalNum => Role.IntOf(ObjPropDefine.RouletteDayMax, 0);

    public int rouletteLevel => Role.IntOf(ObjPropDefine.RouletteLevel, 0);

    public RouletteBaseTpl? Wheel => TemplateManager.GetTemplateData<RouletteBaseData>()?.Find(rouletteLevel);

    /// <summary>What the next turn costs that isn't free: it rises with each of the day.</summary>
    public (int Type, int Price)? Cost => Wheel is { ArrCost.Length: > 0 } wheel
        && Math.Clamp(Role.IntOf(ObjPropDefine.RouletteCount, 0), 0, wheel.ArrCost.Length - 1) is var turn
        ? (wheel.ArrCostType[turn], wheel.ArrCost[turn]) : null;

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK, OnRouletteResult);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_LIST, OnNoUseRouletteAward);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET, _ => OnRouletteReset());
        Follow(ObjPropDefine.RouletteNum, () => rouletteFreeCallback.Raise(this));
        Follow(ObjPropDefine.RouletteCount, () => rouletteFreeCallback.Raise(this));
        Follow(ObjPropDefine.RouletteLastTime, () => rouletteCountDownCallback.Raise(this));
        Follow(ObjPropDefine.RouletteDayMax, () => rouletteTotalNumUpdateCallback.Raise(this));
        Follow(ObjPropDefine.RouletteLevel, OnRouletteLevelUpdate);
    }

    public static void PlayRoulette(EmRoulettePickType type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, type);

    /// <summary>Asks which prizes are gone.</summary>
    public static void GetNoUseRouletteAward() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_DISABLE_QUERY);

    /// <summary>The prizes of a wheel, in the order of its places; none if there is no such wheel.</summary>
    public static List<RouletteRewardTpl> PrizesOf(int level) =>
        TemplateManager.GetTemplateData<RouletteRewardsData>()?.rewardPools.GetValueOrDefault(level) ?? [];

    private void OnRouletteLevelUpdate()
    {
        string lastShown = Role.Name + "RouletteLevel";
        int level = rouletteLevel;
        if (level > Preferences.GetInt(lastShown, 1))
        {
            SystemText.ShowMsgTips(UtilTools.FormatWith(TextManager.GetUIString("DailyTurntablePanel_AwardsLevelUp"), level));
            Interruptions.Open<RouletteLevelUpPanel>(Speech.Lesson, window => window.ShowLevel(level), () => level == rouletteLevel);
            Preferences.Set(lastShown, level);
        }
        rouletteLevelUpdateCallback.Raise(this);
    }

    private void OnRouletteResult(MessageValues read)
    {
        var result = (EmRouletteResult)read.Int();
        int place = result == EmRouletteResult.EM_ROULETTE_RESULT_SUCCEED ? read.Int() : 0;
        if (place > 0 && !noUseRouletteAwardList.Contains(place))
            noUseRouletteAwardList.Add(place);
        rouletteResultCallback.Raise((result, place));
    }

    private void OnNoUseRouletteAward(MessageValues read)
    {
        noUseRouletteAwardList.Clear();
        for (int left = read.Count(0, MostPrizes); left > 0 && read.HasMore; left--)
            noUseRouletteAwardList.Add(read.Int());
        noUseRouletteAwardCallback.Raise(this);
    }

    private void OnRouletteReset()
    {
        noUseRouletteAwardList.Clear();
        rouletteResetCallback.Raise(this);
    }
}
