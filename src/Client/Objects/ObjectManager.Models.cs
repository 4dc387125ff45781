using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>
/// Limits how many players have a model, and how many of these are detailed. Partners and some NPCs count as players here, see <see
/// cref="GameObjectUnit.BelongTosPlayer"/>.
/// </summary>
public static partial class ObjectManager
{
    /// <summary>The players whose model is loaded or being loaded.</summary>
    private static readonly HashSet<CGameObject> s_playersWithModel = [];

    private static int s_curHDPlayerNum;

    /// <summary>The maximum number of detailed player models.</summary>
    public static int maxHDPlayerNum { get; set; } = 10;

    /// <summary>The maximum number of players with a model.</summary>
    public static int maxPlayerNum { get; set; } = 50;

    /// <summary>Whether the player's role casts real-time shadows.</summary>
    public static bool openRealtimeShadowForMain { get; private set; } = true;

    /// <summary>Whether other characters cast real-time shadows.</summary>
    public static bool openRealtimeShadowForNPC { get; private set; } = true;

    public static bool CanAddDetailedModel => s_curHDPlayerNum < maxHDPlayerNum;

    /// <summary>Whether the player with this index has a model. The most important player has index 0.</summary>
    public static bool CheckScreenCount(int index) => index < maxPlayerNum;

    /// <summary>
    /// Counts a player whose model is about to be loaded, and sets how detailed it is. Returns false if it was already counted.
    /// </summary>
    public static bool AddPlayerNum(CGameObject obj)
    {
        if (!s_playersWithModel.Add(obj))
            return false;
        if (obj.mDynamicUnit is { } unit)
            AddHDPlayerNum(unit);
        return true;
    }

    /// <summary>Returns false if it wasn't counted.</summary>
    public static bool DecPlayerNum(CGameObject obj)
    {
        if (!s_playersWithModel.Remove(obj))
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

    /// <summary>Applies the player's settings for shadows.</summary>
    public static void UpdateShadowQuality(GameQuality quality)
    {
        openRealtimeShadowForMain = SystemSetting.realtimeShadowForMain;
        openRealtimeShadowForNPC = SystemSetting.realtimeShadowForNPC;
        GameSceneManager.scene?.UpdateModelShadow();
    }

    private static void ClearModelCounts()
    {
        s_playersWithModel.Clear();
        s_curHDPlayerNum = 0;
    }
}
