/*
 * Lets the player try soul looks on the role's model without changing what the role wears. OnOpen
 * hides the slot grid, starts from the role's own looks and fills a list for the weapon and one
 * for the clothes. Choosing an entry updates one half of _look, marks the entry and passes both
 * halves to the doll. OnHide removes the entries and brings the grid back.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Previews the effects of souls on the weapon and the clothes, in place of the equipment slots. The role's model in the window shows the
/// selected ones.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Left/EnchPreview")]
public sealed class EnchantPreview : SubPanelLogic
{
    /// <summary>
    /// Holds the entries of both lists, so Mark has to filter by List. It is filled in OnOpen and
    /// emptied in OnHide.
    /// </summary>
    private readonly List<(Node Entry, Node List, string Look)> _entries = [];
    /// <summary>
    /// The doll gets both halves together, so choosing a weapon keeps the chosen clothes.
    /// </summary>
    private (string Weapon, string Cloth) _look;
    private bool _isBound;

    private EquipmentDoll Doll => Node.Parent!.GetComponent<EquipmentDoll>()!;

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // OnOpen runs on each opening, but the buttons remain and need their handlers only once.
        if (!_isBound)
            Bind();
        Doll.Node.FindChild("Grid")!.Active = false;
        (Need("Weapon/Scroll View").Active, Need("Cloth/Scroll View").Active) = (false, false);
        var looks = TemplateManager.GetTemplateData<SoulFacadeData>()!;
        // Both halves are set before the first selection, since SelectWeaponEnch already shows the
        // clothes too.
        _look = (role.TextOf(ObjPropDefine.PropSoulWeapon), role.TextOf(ObjPropDefine.PropSoulCloth));
        foreach (SoulFacadeTpl look in looks.GetEnchEffs(role.job, role.sex, bWeapon: true))
            AddEntry(Need("Weapon/Scroll View"), look.WeaponName, look.Weapoms, SelectWeaponEnch);
        foreach (SoulFacadeTpl look in looks.GetEnchEffs(role.job, role.sex, bWeapon: false))
            AddEntry(Need("Cloth/Scroll View"), look.ClothName, look.Model, SelectClothEnch);
        // Has to follow the loops, because Mark can only mark entries that exist.
        SelectWeaponEnch(_look.Weapon);
        SelectClothEnch(_look.Cloth);
    }

    protected override void OnHide()
    {
        // The next opening copies the entries anew; those left over would appear twice.
        _entries.ForEach(static row => row.Entry.DestroyNow());
        _entries.Clear();
        Doll.Node.FindChild("Grid")!.Active = true;
        Doll.PreviewLook(null);
    }

    private void Bind()
    {
        _isBound = true;
        BindButton(Need<Button>("ExitPreviewBtn"), Hide);
        BindButton(Need<Button>("Weapon/SelectBtn"), () => Need("Weapon/Scroll View").Active = !Need("Weapon/Scroll View").Active);
        BindButton(Need<Button>("Cloth/SelectBtn"), () => Need("Cloth/Scroll View").Active = !Need("Cloth/Scroll View").Active);
    }

    private void AddEntry(Node list, string name, string look, Action<string> choose)
    {
        Node entry = Need("EnchItem").Copy(list);
        // The copy is switched on itself, so the EnchItem template can stay inactive.
        entry.Active = true;
        entry.FindChild("Text")!.GetComponent<Text>()!.Content = TextManager.GetString(name);
        BindButton(entry.GetComponent<Button>(), () =>
        {
            list.Active = false;
            choose(look);
        });
        _entries.Add((entry, list, look));
    }

    private void Mark(Node list, string look)
    {
        // A look without an entry, such as that of a role with no soul effect, leaves the list
        // with nothing chosen.
        foreach (var row in _entries.Where(row => row.List == list))
            row.Entry.GetComponent<Button>()!.IsChosen = row.Look == look;
    }

    private void SelectWeaponEnch(string effId)
    {
        _look.Weapon = effId;
        Mark(Need("Weapon/Scroll View"), effId);
        SoulFacadeTpl? look = Find(row => row.Weapoms == effId);
        Show("Weapon/SelectBtn/Text", "Weapon/Desc", look?.WeaponName, "EnchantPanel_PreviewWeaponTip", look);
    }

    private void SelectClothEnch(string effId)
    {
        _look.Cloth = effId;
        Mark(Need("Cloth/Scroll View"), effId);
        SoulFacadeTpl? look = Find(row => row.Model == effId);
        Show("Cloth/SelectBtn/Text", "Cloth/Desc", look?.ClothName, "EnchantPanel_PreviewClothTip", look);
    }

    /// <summary>
    /// The same look can be listed for several jobs and sexes, so the row must also fit the role.
    /// If none fits, Show falls back to the default name and hides the description.
    /// </summary>
    private static SoulFacadeTpl? Find(Predicate<SoulFacadeTpl> isWanted) => TemplateManager.GetTemplateData<SoulFacadeData>()?.GetAll()
        .FirstOrDefault(row => row.Professional == ObjectManager.mRole?.job && row.Gender == ObjectManager.mRole?.sex && isWanted(row));

    private void Show(
        [NodeName(typeof(Text))] string label, [NodeName(typeof(Text))] string about, string? name, string aboutKey, SoulFacadeTpl? look)
    {
        Need<Text>(label).Content = TextManager.GetString(name ?? "EquipPanel_DefaultEnch");
        Need(about).Active = look is not null;
        // The description gets the SoulClass of the look; without a look it is null, but the text
        // is hidden then.
        BindTextFormat(Need<Text>(about), aboutKey, look?.SoulClass);
        Doll.PreviewLook(_look);
    }
}
