using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>Two notices: another player has harmed the role, or has taken revenge. They lead to the letters with the details.</summary>
public sealed class RevengeNotices : MainBlock
{
    protected internal override void OnInit()
    {
        for (int i = 1; i <= 2; i++)
        {
            int notice = i;
            BindButton(Need<Button>($"Ravenge{i}/Ravenge{i}Image/Ravenge{i}Btn"), () =>
            {
                FriendPanel.ShowMail();
                Role?.Get<Mails>().SetMainpanelTip(notice, false);
            });
        }
    }

    protected internal override void OnReady(CRoleObject role)
    {
        role.Get<Mails>().RevengeChange.Add(this, ShowRavengeBtn);
        ShowRavengeBtn(1);
        ShowRavengeBtn(2);
    }

    private void ShowRavengeBtn(int notice) => Need($"Ravenge{notice}").Active = Role?.Get<Mails>().IsRevengeShown(notice) == true;
}
