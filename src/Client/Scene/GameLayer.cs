/*
 * Defines the layers in three matching forms: a name, a number that is a bit position, and a mask
 * with that bit set. GetCombineMask turns names into numbers through a private table and joins
 * their bits with GetMask. A new layer needs its name, its number and an entry in that table, or a
 * lookup by name treats it as unknown.
 */
namespace Orrin.Client.Scene;

/// <summary>The names, numbers and masks of the game's layers.</summary>
public static class GameLayer
{
    public const string Layer_Str_Default = "Default";
    public const string Layer_Str_Ground = "Ground";
    public const string Layer_Str_Builder = "Builder";
    public const string Layer_Str_Builder_NO_Occlusion = "Builder_NO_Occlusion";
    public const string Layer_Str_Plant = "Plant";
    public const string Layer_Str_Water = "Water";
    /// <summary>
    /// The text has no underscore, unlike the constant's name, and lookups go by the text.
    /// </summary>
    public const string Layer_Str_Occlusion_Water = "OcclusionWater";
    public const string Layer_Str_Player = "Player";
    public const string Layer_Str_NPC = "NPC";
    public const string Layer_Str_Monster = "Monster";
    public const string Layer_Str_Occlusion_Object = "Occlusion_Object";
    public const string Layer_Str_NO_Occlusion_Object = "NO_Occlusion_Object";
    public const string Layer_Str_Light = "Light";
    public const string Layer_Str_Camera = "Camera";
    public const string Layer_Str_Effect = "Effect";
    public const string Layer_Str_AmbienceSphere = "AmbienceSphere";
    public const string Layer_Str_Invisible = "Invisible";
    public const string Layer_Str_UIModel = "UIModel";
    public const string Layer_Str_UI = "UI";
    public const string Layer_Str_UIEffect = "UIEffect";
    public const string Layer_Str_Dialogue = "Dialogue";
    /// <summary>
    /// Lookups need the text "WorshipNpc"; "Worship" alone counts as an unknown name.
    /// </summary>
    public const string Layer_Str_Worship = "WorshipNpc";
    public const string Layer_Str_OutUI = "OutUI";
    public const string Layer_Str_Nothing = "Nothing";

    /// <summary>
    /// Numbers must stay between 0 and 31 and differ from each other, since each one is a bit of a
    /// 32-bit mask.
    /// </summary>
    public const int Layer_Default = 0;
    public const int Layer_Ground = 1;
    public const int Layer_Builder = 2;
    public const int Layer_Builder_NO_Occlusion = 3;
    public const int Layer_Plant = 4;
    public const int Layer_Water = 5;
    public const int Layer_Occlusion_Water = 6;
    public const int Layer_Player = 7;
    public const int Layer_NPC = 8;
    public const int Layer_Monster = 9;
    public const int Layer_Occlusion_Object = 10;
    public const int Layer_NO_Occlusion_Object = 11;
    public const int Layer_Light = 12;
    public const int Layer_Camera = 13;
    public const int Layer_Effect = 14;
    public const int Layer_AmbienceSphere = 15;
    public const int Layer_Invisible = 16;
    public const int Layer_UIModel = 17;
    public const int Layer_UI = 18;
    public const int Layer_UIEffect = 19;
    public const int Layer_Dialogue = 20;
    public const int Layer_Worship = 21;
    public const int Layer_OutUI = 22;
    /// <summary>
    /// The highest bit of an int, so its mask is negative. Numbers 23 to 30 have no name here.
    /// </summary>
    public const int Layer_Nothing = 31;

    /// <summary>
    /// Has no bit set and so selects no layer. It is not the mask of Layer_Nothing, which has bit
    /// 31 set.
    /// </summary>
    public const int Mask_Nothing = 0;
    /// <summary>
    /// In two's complement −1 has all 32 bits set, including those of layers without a name.
    /// </summary>
    public const int Mask_Everything = -1;
    public const int Mask_Default = 1 << Layer_Default;
    /// <summary>
    /// Bit 1 is set, which gives 2; in the same way Monster, number 9, gives 512.
    /// </summary>
    public const int Mask_Ground = 1 << Layer_Ground;
    public const int Mask_Builder = 1 << Layer_Builder;
    public const int Mask_Builder_NO_Occlusion = 1 << Layer_Builder_NO_Occlusion;
    public const int Mask_Plant = 1 << Layer_Plant;
    /// <summary>
    /// Water and Occlusion_Water, numbers 5 and 6, have no constant among these masks;
    /// GetMask(Layer_Water) gives 32.
    /// </summary>
    public const int Mask_Player = 1 << Layer_Player;
    public const int Mask_NPC = 1 << Layer_NPC;
    public const int Mask_Monster = 1 << Layer_Monster;
    public const int Mask_Effect = 1 << Layer_Effect;
    public const int Mask_AmbienceSphere = 1 << Layer_AmbienceSphere;
    public const int Mask_UIModel = 1 << Layer_UIModel;
    public const int Mask_UI = 1 << Layer_UI;
    public const int Mask_UIEffect = 1 << Layer_UIEffect;
    public const int Mask_Dialogue = 1 << Layer_Dialogue;
    public const int Mask_Worship = 1 << Layer_Worship;
    public const int Mask_OutUI = 1 << Layer_OutUI;

    /// <summary>
    /// Keys are compared exactly, with case, so "ground" isn't found. Setting entries by index
    /// means that a repeated name would silently replace the earlier number instead of throwing.
    /// </summary>
    private static readonly Dictionary<string, int> s_numbers = new()
    {
        [Layer_Str_Default] = Layer_Default,
        [Layer_Str_Ground] = Layer_Ground,
        [Layer_Str_Builder] = Layer_Builder,
        [Layer_Str_Builder_NO_Occlusion] = Layer_Builder_NO_Occlusion,
        [Layer_Str_Plant] = Layer_Plant,
        [Layer_Str_Water] = Layer_Water,
        [Layer_Str_Occlusion_Water] = Layer_Occlusion_Water,
        [Layer_Str_Player] = Layer_Player,
        [Layer_Str_NPC] = Layer_NPC,
        [Layer_Str_Monster] = Layer_Monster,
        [Layer_Str_Occlusion_Object] = Layer_Occlusion_Object,
        [Layer_Str_NO_Occlusion_Object] = Layer_NO_Occlusion_Object,
        [Layer_Str_Light] = Layer_Light,
        [Layer_Str_Camera] = Layer_Camera,
        [Layer_Str_Effect] = Layer_Effect,
        [Layer_Str_AmbienceSphere] = Layer_AmbienceSphere,
        [Layer_Str_Invisible] = Layer_Invisible,
        [Layer_Str_UIModel] = Layer_UIModel,
        [Layer_Str_UI] = Layer_UI,
        [Layer_Str_UIEffect] = Layer_UIEffect,
        [Layer_Str_Dialogue] = Layer_Dialogue,
        [Layer_Str_Worship] = Layer_Worship,
        [Layer_Str_OutUI] = Layer_OutUI,
        [Layer_Str_Nothing] = Layer_Nothing,
    };

    /// <summary>The layers that the main camera shows in an ordinary scene.</summary>
    public static int defualtCullintMask { get; set; } = Mask_Everything;

    /// <summary>
    /// C# uses only the lowest five bits of the shift count for an int, so −1 acts as 31, and 32
    /// would act as 0.
    /// </summary>
    public static int GetMask(int lay) => 1 << lay;

    /// <summary>The mask of all layers named; an unknown name stands for layer 31.</summary>
    public static int GetCombineMask(string[] layers)
    {
        // With no names the result stays 0, which equals Mask_Nothing.
        int mask = 0;
        // Bits are joined with OR, so order and repeated names don't matter: "Ground" and "Water"
        // give 2 | 32 = 34. A name that isn't in the table becomes −1, which GetMask turns into
        // bit 31, the same as "Nothing". A null array throws here.
        foreach (string name in layers)
            mask |= GetMask(s_numbers.GetValueOrDefault(name, -1));
        return mask;
    }
}
