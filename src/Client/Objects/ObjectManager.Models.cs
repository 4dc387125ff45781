using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>How many players have a model, and how good it is.</summary>
public static partial class ObjectManager
{
    /// <summary>Who has a model, or waits for one.</summary>
    private static readonly HashSet<CGameObject> s_playerNames = [];

    private static int s_curHDPlayerNum;

    /// <summary>How many models of players may be good ones.</summary>
    public static int maxHDPlayerNum { get; set; } = 10;

    /// <summary>How many players have a model.</summary>
    public static int maxPlayerNum { get; set; } = 50;

    /// <summary>Whether real shadows fall from the player's role, and from others.</summary>
    public static bool openRealtimeShadowForMain { get; private set; } = true;

    public static bool openRealtimeShadowForNPC { get; private set; } = true;

    public static bool HasGoodModelLeft => s_curHDPlayerNum < maxHDPlayerNum;

    /// <summary>Whether models are kept for that many players.</summary>
    public static bool CheckScreenCount(int index) => index < maxPlayerNum;

    /// <summary>Counts a player whose model is about to come, and says how good it may be. False when he is counted already.</summary>
    public static bool AddPlayerNum(CGameObject obj)
    {
        if (!s_playerNames.Add(obj))
            return false;
        if (obj.mDynamicUnit is { } unit)
            AddHDPlayerNum(unit);
        return true;
    }

    /// <summary>False when he wasn't counted.</summary>
    public static bool DecPlayerNum(CGameObject obj)
    {
        if (!s_playerNames.Remove(obj))
            return false;
        if (obj.mDynamicUnit is { } unit)
            DecHDPlayerNum(unit);
        return true;
    }

    public static void AddHDPlayerNum(DynamicUnit unit)
    {
        bool isGood = s_curHDPlayerNum < maxHDPlayerNum;
        if (isGood)
            s_curHDPlayerNum++;
        unit.fbxType = isGood ? FBXType.HD : FBXType.LD;
    }

    public static void DecHDPlayerNum(DynamicUnit unit)
    {
        if (unit.fbxType == FBXType.HD)
            s_curHDPlayerNum--;
        unit.fbxType = FBXType.None;
    }

    /// <summary>Takes over what the player has chosen.</summary>
    public static void UpdateShadowQuality(GameQuality quality)
    {
        openRealtimeShadowForMain = SystemSetting.realtimeShadowForMain;
        openRealtimeShadowForNPC = SystemSetting.realtimeShadowForNPC;
        GameSceneManager.scene?.UpdateModelShadow();
    }

    private static void ForgetModels()
    {
        s_playerNames.Clear();
        s_curHDPlayerNum = 0;
    }
}
