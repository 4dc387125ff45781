/*
 * Opens the character feature's windows on sample data. Every stage overrides Open and starts with
 * SampleBag.Enter, which makes a role with money, a bag and worn equipment. Where a window needs
 * more, the stage adds rows, messages, flags or prepared answers before it creates the panel, so
 * that they are in place when the panel reads or requests them. Work on the panel itself, such as
 * choosing a tab or adding notices, goes into the callback of CreatePanel.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character.Stages;

/// <summary>The character window with its first page.</summary>
public sealed class CharacterMainPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.PropertyTab));
    }
}

public sealed class BagPageStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.BagTab));
    }
}

/// <summary>
/// The bag page with 100 occupied slots. SampleBag repeats its 18 items to reach that number and
/// sets the count of locked slots to 0.
/// </summary>
public sealed class FullBagStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter(fullness: 100);
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.BagTab));
    }
}

public sealed class AttributeListStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.InfoTab));
    }
}

public sealed class TempPackagePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // Index counts from 0 and slots from 1, so the first nine sample items land in slots 1 to
        // 9.
        foreach (var (slot, item) in SampleBag.Items.Take(9).Index())
            SampleServer.AddItem<TempPackageDataView>(slot + 1, item);
        UIManager.CreatePanel<TempPackagePanel>();
    }
}

public sealed class BagExpansionPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<BagExpansionPanel>();
    }
}

public sealed class PowerTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // Sets the flag of each tip in the template table, so the panel's content doesn't depend
        // on which tips the sample role would earn. The key of a row is also the number of its
        // RedPointTippperKind.
        foreach (PowerTipTpl tip in TemplateManager.GetTemplateData<PowerTipData>()!.GetAll())
            RedPointTiperManager.powerTipDic[(RedPointTiperManager.RedPointTippperKind)tip.GetKey()] = true;
        UIManager.CreatePanel<PowerTipPanel>();
    }
}

public sealed class WorldLevelTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // The level is sent before the panel is created, so it is already known when the panel
        // opens.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL, 0, 58);
        UIManager.CreatePanel<WorldLevelTipPanel>();
    }
}

public sealed class ChangeNamePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ChangeNamePanel>();
    }
}

public sealed class ItemChangePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemChangePanel>();
    }
}

/// <summary>Offers for better equipment and a box.</summary>
public sealed class FastUsePanelStage : PanelStage
{
    protected override void Open()
    {
        // The offers are reset for the new sample role first; the panel then rebuilds its own
        // dictionary from them in the callback.
        SampleBag.Enter().Get<FastUse>().OnResetFastUse();
        UIManager.CreatePanel<FastUsePanel>(offers => offers.RefreshPackInfoDic());
    }
}

/// <summary>Notices of gains, as after a fight.</summary>
public sealed class ItemPickPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemPickPanel>(notices =>
        {
            // Takes the first six items of the bag, or fewer if it holds fewer. SampleBag.Enter
            // must have filled the bag by now.
            foreach (PackDataViewBaseItem item in Instance.Get<PackageDataView>()!.mPackItems.Values.Take(6))
                notices.AddItem(item);
            // Adds four notices with the amounts 150, 300, 450 and 600. The second argument
            // alternates 1, 0, 1, 0, so both kinds of gain appear.
            for (int i = 1; i < 5; i++)
                notices.AddExpOrCopper(150 * i, i % 2);
        });
    }
}

/// <summary>Another player's profile, with an answer such as the server's.</summary>
public sealed class ThirdRolePanelStage : PanelStage
{
    protected override void Open()
    {
        CRoleObject role = SampleBag.Enter();
        // Both answers are registered before Show, so a request made while the panel opens finds
        // them. The counts in the message must match the values after them: 12 and 2 precede
        // twelve pairs of a name and a value, and 3 and 8 precede three pieces of equipment with
        // eight values each. Profiles casts the leading 9 to the part of the profile that the page
        // is about.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER,
            _ => SampleServer.Send(
                CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, 9, 1, 0, 0, 0, 0, 12, 2, "Name", WideStr.Make("Lio of the Reeds"), "GuildName",
                WideStr.Make("Nine Lanterns"), "Job", 3, "Sex", 2, "Level", 24,
                "Nation", 1, "BattleAbility", 3120, "Resource", role.mstrModel, "HP", 5200L, "MaxHP", 6100L, "Str", 140, "Crit", 17,
                0, 3, 8, "Equip3120001", 4, "220:61,320:38", "2", 0, 12, "Jewel20102,,Jewel20301,", "", "Equip3620001", 5, "", "", 3, 9,
                ",,,", "", "Equip0520001", 3, "", "", 0, 4, ",,,", ""));
        // The same form with one row of four values, hence 1 and 4 before the row.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, 11, 1, 0, 0, 0, 0, 1, 4, 0, "MountSkin001", 1, 0));
        ThirdRolePanel.Show("Lio of the Reeds");
    }
}

/// <summary>A partner of another player.</summary>
public sealed class ThirdPartnerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // One partner with eight values, hence 1 and 8 before "Pet001". That id is also the one
        // passed to ShowPartner below, so the two must stay equal.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, 10, 1, 0, 0, 0, 0, 1, 8, "Pet001", 12, 3, 1, 1, 840, "", ""));
        ThirdPartnerPanel.ShowPartner("Lio of the Reeds", "Pet001");
    }
}
