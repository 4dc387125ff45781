using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Platform;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The prize wheel: its level, the free spins, and the prizes already won.</summary>
public sealed class Roulette : RoleFeature
{
    private const int MaxPrizes = 100;

    public Listeners<Roulette> rouletteFreeCallback { get; } = new();
    public Listeners<Roulette> rouletteCountDownCallback { get; } = new();
    public Listeners<Roulette> rouletteTotalNumUpdateCallback { get; } = new();
    public Listeners<Roulette> rouletteLevelUpdateCallback { get; } = new();

    /// <summary>Raised with the result of a spin.</summary>
    public Listeners<(EmRouletteResult Result, int Place)> rouletteResultCallback { get; } = new();

    public Listeners<Roulette> noUseRouletteAwardCallback { get; } = new();

    /// <summary>Raised when all prizes are available again.</summary>
    public Listeners<Roulette> rouletteResetCallback { get; } = new();

    /// <summary>The positions of the prizes already won.</summary>
    public List<int> noUseRouletteAwardList { get; } = [];

    public int rouletteFreeNum => Role.IntOf(ObjPropDefine.RouletteNum, 0);

    /// <summary>The server time, in seconds, from which the next free spin is counted.</summary>
    public long rouletteLastTime => Role.LongOf(ObjPropDefine.RouletteLastTime);

    /// <summary>The number of free spins that the player has received today.</summary>
    public int rouletteDayTotalNum => Role.IntOf(ObjPropDefine.RouletteDayMax, 0);

    public int rouletteLevel => Role.IntOf(ObjPropDefine.RouletteLevel, 0);

    public RouletteBaseTpl? Wheel => TemplateManager.GetTemplateData<RouletteBaseData>()?.Find(rouletteLevel);

    /// <summary>The price of the next paid spin. It depends on the number of spins that the player has paid for today.</summary>
    public (int Type, int Price)? Cost => Wheel is { ArrCost.Length: > 0 } wheel
        && Math.Clamp(Role.IntOf(ObjPropDefine.RouletteCount, 0), 0, wheel.ArrCost.Length - 1) is var spin
        ? (wheel.ArrCostType[spin], wheel.ArrCost[spin]) : null;

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK, OnRouletteResult);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_LIST, OnNoUseRouletteAward);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET, _ => OnRouletteReset());
        Observe(ObjPropDefine.RouletteNum, () => rouletteFreeCallback.Raise(this));
        Observe(ObjPropDefine.RouletteCount, () => rouletteFreeCallback.Raise(this));
        Observe(ObjPropDefine.RouletteLastTime, () => rouletteCountDownCallback.Raise(this));
        Observe(ObjPropDefine.RouletteDayMax, () => rouletteTotalNumUpdateCallback.Raise(this));
        Observe(ObjPropDefine.RouletteLevel, OnRouletteLevelUpdate);
    }

    public static void PlayRoulette(EmRoulettePickType type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, type);

    /// <summary>Requests the prizes already won.</summary>
    public static void GetNoUseRouletteAward() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_DISABLE_QUERY);

    /// <summary>The prizes of a wheel by position; empty for an unknown wheel.</summary>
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

    private void OnRouletteResult(MessageValues message)
    {
        var result = (EmRouletteResult)message.Int();
        int position = result == EmRouletteResult.EM_ROULETTE_RESULT_SUCCEED ? message.Int() : 0;
        if (position > 0 && !noUseRouletteAwardList.Contains(position))
            noUseRouletteAwardList.Add(position);
        rouletteResultCallback.Raise((result, position));
    }

    private void OnNoUseRouletteAward(MessageValues message)
    {
        noUseRouletteAwardList.Clear();
        for (int remaining = message.Count(0, MaxPrizes); remaining > 0 && message.HasMore; remaining--)
            noUseRouletteAwardList.Add(message.Int());
        noUseRouletteAwardCallback.Raise(this);
    }

    private void OnRouletteReset()
    {
        noUseRouletteAwardList.Clear();
        rouletteResetCallback.Raise(this);
    }
}
