/*
 * Keeps two buttons of the main window in step with the role: the election button follows
 * Officials.StateChanged, the gift button GiftChanged. OnReady also draws both once, because the
 * state or the gift may have arrived before this block was listening.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The main window's buttons for the nation's election and for a gift.</summary>
public sealed class NationBlock : MainBlock
{
    protected internal override void OnInit() =>
        BindButton(Need<Button>("Selection"), static () => UIManager.CreatePanel<CampSelectionPanel>());

    protected internal override void OnReady(CRoleObject role)
    {
        ShowElection(role.Get<Officials>());
        role.Get<Officials>().StateChanged.Add(this, ShowElection);
        SetCampRewardState(role.Get<Citizenship>().Gift);
        role.Get<Citizenship>().GiftChanged.Add(this, SetCampRewardState);
    }

    private void ShowElection(Officials officials)
    {
        if (GameSceneManager.GetSceneMode() is not (SceneMode.Normal or SceneMode.Border))
            return;
        // The pattern covers both states together, so a role with Nation 0 gets no button in
        // either period.
        Need("Selection").Active = officials.Role.Nation > 0
            && officials.officialState is ENationOfficialState.NATION_OFFICIAL_apply or ENationOfficialState.NATION_OFFICIAL_vote;
        Need<Text>("Selection/Time").Content = TextManager.GetUIString($"PlayerMainPanel_Election{(int)officials.officialState}");
    }

    private void SetCampRewardState(Citizenship.CampGift? gift)
    {
        Need("CampRewardTip").Active = gift != null;
        if (gift == null)
            return;
        // Bound again for each new gift, since the click opens the window with the gift captured
        // here.
        BindButton(Need<Button>("CampRewardTip/Btn"), () => UIManager.CreatePanel<CampRewardPanel>(window => window.Show(gift)));
        Need<Text>("CampRewardTip/Btn/Text").Content = TextManager.GetUIString($"PlayerMainPanel_CampAward{(int)gift.Category}") ?? "";
    }
}
