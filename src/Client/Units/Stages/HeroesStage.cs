/*
 * Builds five scenes for looking at packed models: heroes, portraits, outfits, fashions, and NPCs
 * with marks. Each Build first calls ModelShelf.Open, because models are listed and loaded only
 * from opened bundles, then sets up light, ground and camera with Afternoon, and places the models
 * last. The camera stands at negative z, so a facing near 180 turns a model towards it. Rows are
 * centred on x = 0 by subtracting half of the last index.
 */
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>All playable characters side by side.</summary>
public sealed class HeroesStage : Stage
{
    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 1.5f, -9), new(0, 0.98f, 0), 24);
        ModelShelf.ShowHeroes(apart: 1, _ => 180);
    }
}

/// <summary>All playable characters in close-up.</summary>
public sealed class PortraitsStage : Stage
{
    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 1.62f, -8), new(0, 1.3f, 0), 13);
        // Neighbours turn to opposite sides of 180, even places by 15 degrees and odd ones by 30.
        ModelShelf.ShowHeroes(apart: 0.5f, i => i % 2 == 0 ? 195 : 150);
    }
}

/// <summary>Clothes and weapons of players, on both sexes.</summary>
public sealed class WardrobeStage : Stage
{
    private static readonly (string Man, string Woman, string Clothes, string Weapon)[] s_looks =
    [
        ("11", "12", "coat_1", "spear_1"), ("11", "12", "coat_2", "spear_2"), ("21", "22", "robe_1", "fan_1"),
        ("21", "22", "robe_2", "fan_2"), ("31", "32", "jacket_1", "sabre_1"), ("31", "32", "jacket_2", "sabre_2"),
        ("11", "12", "coat_3", "spear_3"), ("11", "12", "coat_4", "spear_4"), ("21", "22", "robe_3", "fan_3"),
        ("21", "22", "robe_4", "fan_4"), ("31", "32", "jacket_3", "sabre_3"), ("31", "32", "jacket_4", "sabre_4"),
        ("11", "12", "coat_30", "spear_30"), ("21", "22", "robe_40", "fan_40"), ("31", "32", "jacket_50", "sabre_50"),
        ("11", "12", "coat_60", "spear_60"),
    ];

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 2.6f, -19), new(0, 1.1f, 0), 25);
        for (int i = 0; i < s_looks.Length; i++)
        {
            var (man, woman, clothes, weapon) = s_looks[i];
            // With 16 looks the middle index is 7.5, so x runs from -7.125 to 7.125. Dividing by
            // 2f keeps the half that integer division would drop.
            float x = (i - (s_looks.Length - 1) / 2f) * 0.95f;
            ModelShelf.Dress(ModelShelf.Show("Prefabs/MainRole/" + man, new(x, 0, 0), facing: 200),
                clothes + "_m_Body", weapon + "_Weapon");
            // The woman stands behind the man and 0.6 higher, so that he hides less of her. Her
            // facing is 180 degrees from his, which shows him from the front and her from behind.
            ModelShelf.Dress(ModelShelf.Show("Prefabs/MainRole/" + woman, new(x + 0.1f, 0.6f, 2.6f), facing: 20),
                clothes + "_f_Body", weapon + "_Weapon");
        }
    }
}

/// <summary>Fashions, from the front and from behind.</summary>
public sealed class FineryStage : Stage
{
    private static readonly (string Man, string Woman, string Clothes, string Weapon, string Other)[] s_looks =
        [("11", "12", "festival", "pike1", "pike2"), ("21", "22", "moonlit", "fan_5", "fan_6"), ("31", "32", "ferryman", "twin1", "twin2"),
            ("21", "12", "banners", "fan_6", "pike2")];

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 1.5f, -12), new(0, 1, 0), 17);
        for (int i = 0; i < s_looks.Length; i++)
        {
            var (man, woman, clothes, weapon, other) = s_looks[i];
            // Four pairs have their centres at -2.4, -0.8, 0.8 and 2.4.
            float x = (i - (s_looks.Length - 1) / 2f) * 1.6f;
            ModelShelf.Dress(ModelShelf.Show("Prefabs/MainRole/" + man, new(x - 0.38f, 0, 0), facing: 200),
                $"cloth1_{clothes}_Body", weapon + "_Weapon");
            ModelShelf.Dress(ModelShelf.Show("Prefabs/MainRole/" + woman, new(x + 0.38f, 0, 0.3f), facing: 50),
                $"cloth2_{clothes}_Body", other + "_Weapon");
        }
    }
}

/// <summary>The models of NPCs and marks in a grid, so that none hides another.</summary>
public sealed class TownsfolkStage : Stage
{
    private const int Columns = 11;
    private const float Spacing = 2.1f;
    private const float RowHeight = 2.6f;
    private const float CameraDistance = 90;

    public override void Build()
    {
        ModelShelf.Open();
        string[] names = [.. ModelShelf.List("Prefabs/Npc/").Concat(ModelShelf.List("Prefabs/Mark/"))];
        // Rounds up so that a partly filled last row counts: 23 names give 33 / 11 = 3 rows.
        int rows = (names.Length + Columns - 1) / Columns;
        float middle = rows * RowHeight / 2;
        // The view angle spans the height of the grid at the camera's distance: three rows are 7.8
        // high, so 2 * atan(3.9 / 90) gives about 5 degrees.
        ModelShelf.Afternoon(new(0, middle, -CameraDistance), new(0, middle, 0),
            float.RadiansToDegrees(2 * MathF.Atan(middle / CameraDistance)));
        // Has to follow Afternoon, which sets linear fog from 20 to 120; at 90 units the models
        // would be about 70 percent fogged.
        World.Current!.Atmosphere.Fog = FogKind.None;
        // Fills the top row first, from left to right. With three rows, index 0 lands at x =
        // -10.5, y = 5.2, and the last row stands at y = 0.
        for (int i = 0; i < names.Length; i++)
            ModelShelf.Show(names[i],
                new((i % Columns - (Columns - 1) / 2f) * Spacing, (rows - 1 - i / Columns) * RowHeight, 0), facing: 160);
    }
}
