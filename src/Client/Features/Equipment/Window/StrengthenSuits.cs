/*
 * Shows the bonuses for strengthening the slots in one of two views that share a node. Opening the
 * panel shows SuitPanel, with the current and the next suit. ShowNewSuit compares the role's suit
 * package with the one seen last and, if it has changed to a known suit, plays the animation in
 * StrenUpPanel. Either view ends in Hide, by a click or at the end of the sequence. OnInit must
 * run before the first animation, because it records the starting package and the picture's
 * position.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Equipment;

/// <summary>The bonuses for strengthening all slots to a level. A new bonus is shown with an animation, which a click ends.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/StrengthenBottom/AllBtn")]
public sealed class StrengthenSuits : SubPanelLogic
{
    private const int SlotCount = 8;

    /// <summary>
    /// The package seen last; -1 until one has been read, so that the first value serves as a
    /// baseline and is not announced.
    /// </summary>
    private int _lastPackage = -1;

    /// <summary>
    /// Where the picture stands before the animation carries it off, so that each run can start
    /// there.
    /// </summary>
    private Vector2 _restingPosition;

    private static int Package => ObjectManager.mRole?.IntOf(ObjPropDefine.StrenSuitPkg, 0) ?? 0;

    private static IReadOnlyList<EquipStrengthenSuit> Suits => TemplateManager.GetTemplateData<EquipStrengthenSuitData>()?.GetAll() ?? [];

    /// <summary>
    /// Package 0 means no bonus and is ruled out, so that it cannot match a row.
    /// </summary>
    private static EquipStrengthenSuit? Current => Suits.FirstOrDefault(static suit => Package != 0 && suit.StrActivePkg == Package);

    /// <summary>Shows a suit if the player has just reached it.</summary>
    public void ShowNewSuit()
    {
        // Must be worked out before the field is overwritten. A change to 0 is recorded, but
        // Current is then null and nothing is shown.
        bool isNew = _lastPackage >= 0 && _lastPackage != Package;
        _lastPackage = Package;
        if (isNew && Current is { } suit)
            ShowStrenEff(suit);
    }

    protected override void OnInit()
    {
        _lastPackage = Package;
        _restingPosition = Need("StrenUpPanel/Picture").Area!.AnchoredPosition;
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
    }

    protected override void OnOpen(params object?[] args)
    {
        (Need("SuitPanel").Active, Need("StrenUpPanel").Active) = (true, false);
        EquipStrengthenSuit? current = Current;
        ShowSingleSuit(Need("SuitPanel/Suits/Current"), current, next: false);
        // Suits follow each other by ID. With no current suit this looks for ID 1; after the last
        // it finds none, and the block is hidden.
        ShowSingleSuit(Need("SuitPanel/Suits/Next"), Suits.FirstOrDefault(suit => suit.ID == (current?.ID ?? 0) + 1), next: true);
    }

    /// <summary>
    /// Otherwise the sequence would run on and its final Hide could close a panel that has been
    /// opened again.
    /// </summary>
    protected override void OnHide() => Tween.Stop(Need("StrenUpPanel/Picture"));

    private void ShowSingleSuit(Node block, EquipStrengthenSuit? suit, bool next)
    {
        block.Active = suit is not null;
        if (suit is null)
            return;
        // Counts the slots at or above the suit's level: with five slots at 10 and three at 9, a
        // suit for level 10 has 5 ready.
        int readySlots = Enumerable.Range(1, SlotCount).Count(slot => RoleEquipmentInfo.GetEquipBoxLvByIndex(slot) >= suit.StrLowerLvl);
        BindText(TextIn("Name"), next ? "StrengthenPanel_NextSuitTitle" : "StrengthenPanel_SuitTitle");
        BindTextFormat(TextIn("State"), next ? "StrengthenPanel_SuitN" : "StrengthenPanel_SuitY", readySlots);
        BindTextFormat(TextIn("Title"), "StrengthenPanel_SuitLvTilte", suit.StrLowerLvl);
        TextIn("Props").Content = string.Join('\n',
            UtilsProp.GetEquipSuitBaseProperty(suit.StrActivePkg).Select(UtilsProp.GetPropNameAndValue));

        // Searches below the block, because the current and the next block use the same child
        // names.
        Text TextIn(string name) => block.FindChild(name)!.GetComponent<Text>()!;
    }

    private void ShowStrenEff(EquipStrengthenSuit suit)
    {
        // Activates the node directly, as OnOpen would bring up SuitPanel instead.
        Node.Active = true;
        (Need("SuitPanel").Active, Need("StrenUpPanel").Active) = (false, true);
        float power = UtilsProp.GetEquipSuitBaseProperty(suit.StrActivePkg)
            .Sum(static raise => UtilsProp.BaseCalcPower(raise.ValueName, TemplateUtilTools.IntParse(raise.ValueNum)));
        BindTextFormat(Need<Text>("StrenUpPanel/Desc"), "StrengthenPanel_StrenUpDesc", suit.StrLowerLvl, MathF.Ceiling(power));
        // The title counts up from the level of the suit before, or from 0 for the first suit.
        int previousLevel = Suits.FirstOrDefault(other => other.ID == suit.ID - 1)?.StrLowerLvl ?? 0;
        Node picture = Need("StrenUpPanel/Picture");
        // An earlier run may have left the picture moved, shrunk and without its texts, so all
        // three are reset.
        Tween.Stop(picture);
        (picture.Area!.AnchoredPosition, picture.LocalScale) = (_restingPosition, new(1.5f));
        SetTextsVisible(true);
        // The title counts up and stays a moment; then the texts vanish and the picture shrinks
        // from 1.5 to 0.3 while it moves to the button.
        new Sequence(picture)
            .Then(Tween.Value((long)previousLevel, suit.StrLowerLvl, 1,
                level => BindTextFormat(Need<Text>("StrenUpPanel/Title"), "StrengthenPanel_StrenUp", level), picture))
            .Wait(1)
            .Then(() => SetTextsVisible(false))
            .Then(picture.TweenPosition(Node.Parent!.FindChild("StrengthenPart/SuitBtn/Text")!.Position,
                2)) // to the button that shows the suits
            .With(picture.TweenScale(0.3f, 2))
            .Then(Hide);
    }

    private void SetTextsVisible(bool isVisible)
    {
        foreach (string part in (ReadOnlySpan<string>)["StrenUpPanel/Glow", "StrenUpPanel/Title", "StrenUpPanel/Desc"])
            Need(part).Active = isVisible;
    }
}
