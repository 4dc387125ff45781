using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>How many players have a model, and how good it is.</summary>
public static partial class ObjectManager
{
    /// <summary>How many models of players may be good ones.</summary>
    public static int maxHDPlayerNum { get; set; } = 10;

    /// <summary>How many players have a model.</summary>
    public static int maxPlayerNum { get; set; } = 50;

    /// <summary>Whether real shadows fall from the player's role, and from others.</summary>
    public static bool openRealtimeShadowForMain { get; private set; } = true;

    public static bool openRealtimeShadowForNPC { get; private set; } = true;

    /// <summary>Whether models are kept for that many players.</summary>
    public static bool CheckScreenCount(int index) => index < maxPlayerNum;

    /// <summary>Counts a player whose model is about to come. False when he is counted already.</summary>
    public static bool AddPlayerNum(CGameObject obj) => Unbuilt.Here(true);

    public static bool DecPlayerNum(CGameObject obj) => Unbuilt.Here(true);

    /// <summary>Decides how good a model may be.</summary>
    public static void AddHDPlayerNum(DynamicUnit unit) => Unbuilt.Here();

    public static void DecHDPlayerNum(DynamicUnit unit) => Unbuilt.Here();

    public static void UpdateShadowQuality(params object?[] args) => Unbuilt.Here();
}
