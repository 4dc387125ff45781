using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>
/// The base attributes of equipment, by the number of its base package plus 1000 for each step of quality. The file only has those of
/// white pieces of the first level.
/// </summary>
[Asset("PropPack/EquipBasePack")]
public class EquipBasePackData : TemplateDict<int, PropPackNew>
{
    private const int PerQuality = 1000;

    public override void Build(IEnumerable<object> rows)
        => base.Build(rows.Cast<PropPackNew>().SelectMany(static first => PieceGrowth.PacksOf(first, perLevel: 10_000, PerQuality)));

    public PropPackNew? PackOf(EquipItemInfo piece, int quality) =>
        Find(TemplateUtilTools.IntParse(piece.strBasePackage) + (quality * PerQuality));
}

/// <summary>The special attributes of equipment.</summary>
[Asset("PropPack/EquipSpecialPack")]
public class EquipSpecialPackData : TemplateDict<int, PropPackNew>;

/// <summary>
/// The bonus for strengthening all slots, and what each strengthening level adds to a piece. The key for a piece is 20000000 plus the
/// number in its id. The file only has the full attributes of white pieces of the first level. A strengthening level adds a fraction of
/// these, scaled to the level and quality of the piece.
/// </summary>
[Asset("PropPack/EquipStrengthenPack")]
public class EquipStrengthenPackData : TemplateDict<int, PropPackNew>
{
    private const int PieceOffset = 20_000_000;
    private const float SharePerLevel = 0.06f;

    public override void Build(IEnumerable<object> rows) => base.Build(rows.Cast<PropPackNew>()
        .SelectMany(static row => row.ID < PieceOffset ? [row] : PieceGrowth.PacksOf(row, perLevel: 1000, perQuality: 100, SharePerLevel)));

    /// <summary>What each strengthening level adds to a piece.</summary>
    /// <param name="id">With the piece's quality: see <see cref="EquipClientData.WithQuality"/>.</param>
    public PropPackNew? StepOf(string id) => Find(PieceOffset + TemplateUtilTools.NumberIn(id));
}

/// <summary>What gems grant.</summary>
[Asset("PropPack/JewelBasePack")]
public class JewelBasePackData : TemplateDict<int, PropPackNew>;

/// <summary>What souls grant.</summary>
[Asset("PropPack/EnchantBasePack")]
public class EnchantBasePackData : TemplateDict<int, PropPackNew>;

/// <summary>What the levels of smelting grant.</summary>
[Asset("PropPack/SmeltLevelProp")]
public class SmeltLevelPropData : TemplateDict<int, PropPackNew>
{
    /// <summary>The damage reduction by the guard at a smelting level, in hundredths of a percent.</summary>
    public static int GuardOf(int level) => 2000 + (15 * level);
}

/// <summary>What bian stones and meridians grant.</summary>
[Asset("PropPack/BianstoneAttributePack")]
public class BianstoneAttributePackData : TemplateDict<int, PropPackNew>;

/// <summary>What mounts grant, by their base number plus the star and a thousand for each step; and what their skins grant.</summary>
[Asset("PropPack/MountAttributePack")]
public class MountAttributePackData : TemplateDict<int, PropPackNew>;

/// <summary>What partners grant to the role.</summary>
[Asset("PropPack/PartnerAddPackage")]
public class PartnerAddPackageData : TemplateDict<int, PropPackNew>;

/// <summary>What the ranks of peerage grant.</summary>
[Asset("PropPack/PeerageProp")]
public class PeeragePropData : TemplateDict<int, PropPackNew>;

/// <summary>What titles grant.</summary>
[Asset("PropPack/TitleBasePack")]
public class TitleBasePackData : TemplateDict<int, PropPackNew>;

/// <summary>What fashions and the skins of marks grant.</summary>
[Asset("FashionBasePack")]
public class FashionBasePackData : TemplateDict<int, PropPackNew>;

/// <summary>What each star of a mark grants.</summary>
[Asset("MarkLevelExtra")]
public class MarkLevelExtraData : TemplateDict<int, PropPackNew>;
