/*
 * Offers two ways into the night cities: to monsters that suit the role's level, and to the
 * positions of the guild's flags. OnRole subscribes to flag news and to the role's position and
 * request mark, requests the flags and draws what is known. Each such change runs ShowFlags, which
 * binds the two flag buttons again for the current state. Walks go through CloseIfWalking, so the
 * panel closes only if one starts.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// Leads to the night city for the player's level, and to the flags of the guild. Members can ask the master to place a missing flag.
/// </summary>
public sealed class NightCityTransformPanel : PanelLogic
{
    private const int FlagCount = 2;

    private static CRoleObject Role => ObjectManager.mRole!;

    private static GuildFlags Flags => Role.Get<GuildFlags>();

    protected override void OnInit() => BindButton("CloseBtn", HideSelf);

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildFlags>().ncGuildFlagCallBack.Add(this, _ => ShowFlags());
        // The mark tells whether the master was asked. Its change disables or enables the buttons
        // of missing flags.
        role.Changes(ObjPropDefine.IsTipGuildMaster).Add(this, _ => ShowFlags());
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => ShowFlags());
        GuildFlags.QueryGuildFlag();
        ShowCity();
        ShowFlags();
    }

    protected override Button? FindEnterButton() => Need<Button>("GoBtn");

    private void ShowCity()
    {
        // The name decides whether there is a city to offer. If it is empty, the button is hidden
        // and the text gives the configured level instead.
        int city = TemplateManager.GetTemplateData<SceneClientData>()?.GetSuitScene(Role.mLevel) ?? 0;
        string name = MapConfigManager.GetSceneNameInText(city);
        Need("GoBtn").Active = name.Length > 0;
        Need<Text>("Where").Content = name.Length > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("NightCityTransformPanel_Desc001"), name)
            : UtilTools.FormatWith(TextManager.GetUIString("NightCityNotOpen"), GameConfigManager.GetIntVal("NightCityLevel"));
        // Leads to monsters that suit the role's level: there are none at the city's entrance.
        BindButton(Need<Button>("GoBtn"),
            () => CloseIfWalking(TemplateManager.GetTemplateData<NightCityPointData>()?.GetSuitPoint(city, Role.mLevel) is { } ground
                && NightCities.WalkToFlag(ground)), ButtonAniType.none);
    }

    private void ShowFlags()
    {
        BindTextFormat(Need<Text>("Boxes"), "NightCity_CanAcceptBox", Flags.curNCBoxNum);
        Need("GoBtn/RedPoint").Active = Flags.curNCBoxNum != 0;
        // A slot without an entry gives null, the same as a flag that isn't planted.
        for (int slot = 0; slot < FlagCount; slot++)
            TransformFlag(slot, Flags.guildFlagDic.GetValueOrDefault(slot)?.Point);
    }

    private void TransformFlag(int slot, TplNightCityPoint? point)
    {
        var button = Need<Button>($"Flag{slot}/Btn");
        // Looks at the position alone, since the button is hidden below for players without a
        // guild. hasAsked applies only to a missing flag and a member who isn't master, so having
        // asked never blocks the way to a planted flag.
        bool isMaster = Role.miGuildPosition == 0,
            hasAsked = point == null && !isMaster && Role.IntOf(ObjPropDefine.IsTipGuildMaster, 0) != 0;
        Need<Text>($"Flag{slot}/Name").Content = TextManager.GetUIString($"NightCity_FlagName{slot}");
        Need<Text>($"Flag{slot}/Place").Content = point != null ? NightCities.Describe(point) : TextManager.GetUIString("NightCity_NoFlag");
        BindText(Need<Text>($"Flag{slot}/Btn/Text"), point != null ? "NightCity_Transform"
            : isMaster ? "NightCity_GotoSetFlag"
            : hasAsked ? "NightCity_HasLink"
            : "NightCity_LinkGuild");
        button.Node.Active = Role.IsJionGuild();
        button.Usable = !hasAsked;
        // The handler keeps the position and rank from this drawing. A change of either that
        // reaches the panel runs ShowFlags and binds it anew.
        BindButton(button, () =>
        {
            if (point != null)
            {
                CloseIfWalking(NightCities.WalkToFlag(point));
            }
            else if (isMaster)
            {
                UIManager.CreatePanel<NightCitySelectPanel>();
                HideSelf();
            }
            else
            {
                // The panel stays open. The button changes once the role's mark does, through the
                // subscription in OnRole.
                GuildFlags.OnLogicAskGuildFlag();
            }
        });
    }

    /// <summary>
    /// Without a walk, because no position was found or the level is too low, the panel stays open.
    /// Otherwise the guild window is hidden too, so that it doesn't cover the way.
    /// </summary>
    private void CloseIfWalking(bool isWalking)
    {
        if (!isWalking)
            return;
        HideSelf();
        UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
    }
}
