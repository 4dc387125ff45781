/*
 * Checks the windows that show another player's role or partner, and how the pages of a role's
 * data are put together. Two tests use the local server: one waits for its answer to a name, the
 * other sends a made-up answer to the window. The test of the pages needs no window and feeds
 * lists built by Page straight into ThirdRoleBaseInfo.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Tests.Role;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Character;

/// <summary>The window about another player's role.</summary>
public sealed class OtherRoleTests : RoleFixture
{
    [Fact]
    public void FindsARoleByItsName()
    {
        ThirdRolePanel.Show("Wei");
        FinishLoading();
        // MainInfo only becomes active when the server has answered, so the texts are read after
        // that.
        WaitUntil(() => NodeOf(nameof(ThirdRolePanel))!.FindChild("MainInfo")!.Active);
        FinishLoading();
        Assert.Equal(("Wei", "100"), (TextOf(nameof(ThirdRolePanel), "Name"), TextOf(nameof(ThirdRolePanel), "GaintNum")));
        Assert.NotNull(NodeOf(nameof(ThirdRolePanel))!.FindChild("EquipEmpty0")!.FindChild("ItemFrame"));
    }

    [Fact]
    public void PagesOnlyCountInTheirOrder()
    {
        var role = new ThirdRoleBaseInfo();
        int shown = 0;
        ValueList first = Page(0, 0, 0, 0, 2, 2, "Name", "Lan"),
            second = Page(1, "Level", 12, 0, 9, 8, "Equip3120001", 4, "", "", 2, 7, "Jewel20101", "");
        // The first second page comes too early and is ignored, as is the repeated first page. The
        // next second page completes the role, and later pages change nothing, so the callback
        // runs once.
        foreach (ValueList page in new[] { second, first, first, second, first, second })
            role.UpdataInfo(page, () => shown++);
        Assert.Equal((1, "Lan", 12, 7), (shown, role.mRoleInfo.name, role.mRoleInfo.level, role.mRoleEquipments[0].strLevel));
        Assert.Single(role.mRoleEquipments, static equipment => equipment.itemInfo is not null);
    }

    [Fact]
    public void APartnerOfAnotherPlayerIsShownWithItsOwnWeapon()
    {
        // Both answers differ only in the text of the skills, so the partner's other values cancel
        // out and the weapon's 36 remain.
        Assert.Equal(36, Attack("9101:3") - Attack(""));

        int Attack(string skills)
        {
            // The window must be waiting for Pet001 of Lan before the answer is sent.
            ThirdPartnerPanel.ShowPartner("Lan", "Pet001");
            FinishLoading();
            ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
                MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET, 1, 0, 0, 0, 0, 1, 8,
                "Pet001", 12, 3, 1, 1, 840, skills, ""));
            // The number is the last word of the text, after the attribute's name.
            return int.Parse(TextOf(nameof(ThirdPartnerPanel), "MaskBG/Right/CurProp/1").Split(' ')[^1]);
        }
    }

    private static ValueList Page(int index, params object[] values)
    {
        var page = new ValueList();
        // Each page starts with 9, 2 and its own index, ahead of the values. Values must be int or
        // string, as the cast fails on others, and the name Lan is added as a wide string, unlike
        // the ids.
        foreach (object value in new object[] { 9, 2, index }.Concat(values))
        {
            if (value is int number)
                page.AddInt32(number);
            else if ((string)value == "Lan")
                page.AddWideStr("Lan");
            else
                page.AddString((string)value);
        }
        return page;
    }
}
