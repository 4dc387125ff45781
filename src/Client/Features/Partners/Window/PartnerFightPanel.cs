/*
 * Shows the seats of the battle array and the free partners, and lets the player swap, recall or
 * send them. OnOpen places the window by a position that is kept between openings; OnRole listens
 * to the array, the partners' properties and their rest, and paints. Paint rebuilds both lists
 * from the current data. Clicks send requests through Companions and don't touch the lists
 * themselves, so the window follows when the data changes.
 */
using System.Numerics;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>A small window beside the partner's portrait: the battle array, and the partners who could join it.</summary>
public sealed class PartnerFightPanel : PanelLogic
{
    /// <summary>The position from the last caller.</summary>
    private static Vector3 s_position;

    private NodeCopies _seats = null!;
    private NodeCopies _free = null!;

    private static Companions? Companions => ObjectManager.mRole?.Get<Companions>();

    protected override void OnInit()
    {
        _seats = new(Need("RoleLeftItem"), Need("RoleList1/Seats"));
        _free = new(Need("RoleRightItem"), Need("RoleList1/RoleList2"));
        BindButton(Need<Button>("MaskBG"), HideSelf, ButtonAniType.none);
    }

    /// <param name="showParams">A position in the world of the windows, or nothing.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        // Matches exactly one argument that is a position; with anything else, the position of an
        // earlier opening stays in use.
        if (showParams is [Vector3 position])
            s_position = position;
        // The zero vector stands for no position given yet, and then the window isn't moved.
        if (s_position != default)
            StartRoutine(MoveBeside());
    }

    protected override Button FindEscapeButton() => Need<Button>("MaskBG");

    protected override void OnRole(CRoleObject role)
    {
        var companions = role.Get<Companions>();
        companions.partnerArrayRecordData.Changed.Add(this, Repaint);
        companions.onPropertyChangeFunc.Add(this, Repaint);
        companions.fightTimeFunc.Add(this, Repaint);
        companions.partnerStateCD.Add(this, Repaint);
        Paint();
    }

    /// <summary>A new window is laid out only after a frame.</summary>
    private IEnumerator<Wait?> MoveBeside()
    {
        // Hidden for the frame of waiting, so that the list isn't seen at its old place before it
        // jumps to the new one.
        Need("RoleList1").Active = false;
        yield return null;
        Need("RoleList1").Position = s_position;
        Need("RoleList1").Active = true;
    }

    public override void Paint()
    {
        if (Companions is not { } companions)
            return;
        List<string> seated = [.. companions.partnerArrayRecordData.GetData().Keys];
        // Seated partners beyond the configured number still get a seat: with 3 configured and 4
        // seated, 4 are shown.
        int seats = Math.Max(GameConfigManager.GetIntVal("PartnerArrayMaxCount"), seated.Count);
        // An index past the seated partners gives an empty seat: with 2 seated and 3 seats, that
        // is index 2. A seated id that isn't among the owned partners looks empty too.
        _seats.Show(Enumerable.Range(0, seats).ToArray(),
            (seat, index) => ShowSeat(seat, Partners.Companions.Owned.GetValueOrDefault(seated.ElementAtOrDefault(index) ?? "")));

        // Free is evaluated lazily, so the result is stored once; the title, the list and the
        // cells then agree.
        PartnerDataViewObjectItem[] free = [.. Free(companions)];
        (Need("RoleList1/FreeTitle").Active, Need("RoleList1/RoleList2").Active) = (free.Length > 0, free.Length > 0);
        _free.Show(free, (cell, partner) =>
        {
            cell.FindChild("Image")!.GetComponent<UISprite>()!.spriteName = partner.partnerID;
            BindButton(cell.GetComponent<Button>(), () =>
            {
                // The empty slot is looked for at the click, but the seated ids are those of the
                // last paint. With a full array, the last seated partner who isn't fighting gives
                // way: of A, B and C with C fighting, that is B. If nobody else is seated, the
                // fighting one is exchanged.
                if (companions.partnerArrayRecordData.CheckHasEmptySlot())
                    Partners.Companions.OnLogicRequestPartnerArrayOn(partner.partnerID);
                else
                    Partners.Companions.OnLogicRequestPartnerArrayExChange(
                        seated.FindLast(id => id != companions.OnFightPartnerVo?.partnerID) ?? seated[^1], partner.partnerID);
            });
        });
    }

    /// <summary>The rested partners without a slot.</summary>
    internal static IEnumerable<PartnerDataViewObjectItem> Free(Companions companions) =>
        Partners.Companions.Owned.Values.Where(partner => partner.cdRemainSeconds == 0
            && !companions.partnerArrayRecordData.CheckPartnerInArray(partner.partnerID)
            && !companions.partnerHelpRecordData.CheckPartnerIsHelping(partner.partnerID));

    /// <summary>Opens the window of all slots, unless there is no partner for an empty one.</summary>
    private void OpenSlots()
    {
        if (Companions is not { } companions || !Free(companions).Any())
        {
            ShowTipText("PartnerNoArrayPartner");
            return;
        }
        UIManager.CreatePanel<PartnerSlotPanel>();
        HideSelf();
    }

    private void ShowSeat(Node seat, PartnerDataViewObjectItem? partner)
    {
        seat.FindChild("BG/Image")!.GetComponent<UISprite>()!.spriteName = partner?.partnerID ?? "";
        seat.FindChild("Name")!.GetComponent<Text>()!.Content = partner is null
            ? TextManager.GetUIString("PartnerHelpStateEmpty")
            : PartnerTexts.GetPartnerColorNameStr(partner.partnerID);
        // An empty seat counts as rested, so its countdown text is cleared.
        int rest = (int)(partner?.cdRemainSeconds ?? 0);
        seat.FindChild("CountDownTimeText")!.GetComponent<Text>()!.Content = rest > 0
            ? Partners.Companions.ConvertToSecondsForPartner(rest)
            : "";
        seat.FindChild("FuncBtn")!.Active = partner is not null;
        // Painting happens again and again, so the mask is added just once and then found.
        var mask = seat.FindChild("Cover/mask")!.GetOrAddComponent<PartnerItemMask>();
        if (partner is null)
        {
            // The seat may have held a resting partner at the last paint, whose countdown must not
            // run on over an empty seat.
            mask.ResetTimeDown();
            // The background has two uses: on an empty seat it leads to the slots, on a taken one
            // to that partner's window.
            BindButton(seat.FindChild("BG")!.GetComponent<Button>(), OpenSlots);
            return;
        }

        mask.StartTimeDown();
        BindText(seat.FindChild("FuncBtn/Text")!.GetComponent<Text>(),
            partner.fightState == PartnerWorkState.InFight ? "PetPanel_PetRest" : "PetPanel_PetFight");
        // One button serves both texts, and ConfirmClearCD gets the partner in either state. The
        // role's companions are looked up at the click, so without a role nothing happens.
        BindButton(seat.FindChild("FuncBtn")!.GetComponent<Button>(), () => Companions?.ConfirmClearCD(partner));
        BindButton(seat.FindChild("BG")!.GetComponent<Button>(), () =>
        {
            UIManager.CreatePanel<PartnerPanel>(true, partner.partnerID);
            HideSelf();
        });
    }
}
