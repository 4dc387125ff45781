using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The king sets the rights of the other offices. They only change with the button that applies them.</summary>
public sealed class CampAuthorityPanel : PanelLogic
{
    /// <summary>The controls of an office, in the order of its rights.</summary>
    private static readonly string[] s_rights = ["EscortBtn", "SpyBtn", "GiftBtn"];

    /// <summary>The rights of each office as set in the window; null until the server has sent them.</summary>
    private Dictionary<ENationOfficialType, long>? _authorityDic;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("ApplyBtn", () =>
        {
            if (_authorityDic != null)
                Officials.OnLogicSetAuthority(_authorityDic);
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        _authorityDic = null;
        foreach (var post in Officials.Posts.SkipLast(1))
            Need($"Office{(int)post}").Active = false;
        Need("Nobody").Active = false;
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Officials>().AuthorityChanged.Add(this, ShowOfficials);

        // The replies arrive in this order, so the officials are known when their rights are shown.
        Officials.OnLogicLookupOfficial();
        Officials.OnLogicGetAuthority();
    }

    private void ShowOfficials(Officials officials)
    {
        _authorityDic = new(officials.authorityList);
        OfficialInfoData[] held =
            [.. officials.officialDic.Values.Where(static entry => entry.name.Length > 0 && entry.officail < Officials.King)];
        foreach (var official in held)
        {
            string row = $"Office{(int)official.officail}";
            Need(row).Active = true;
            Need<Text>($"{row}/Who/Title").Content = officials.GetOfficialName(official.officail);
            Need<Text>($"{row}/Who/Name").Content = Text.Escape(official.name);
            ShowOfficialAuthority(row, official.officail);
        }
        Need("Nobody").Active = held.Length == 0;
    }

    private void ShowOfficialAuthority(string row, ENationOfficialType office)
    {
        for (int i = 0; i < s_rights.Length; i++)
        {
            (string control, long bit) = ($"{row}/{s_rights[i]}", 1L << (i + 1));
            bool isHeld = (_authorityDic![office] & bit) != 0;
            Need($"{control}/Grant").Active = !isHeld;
            Need($"{control}/Withdraw").Active = isHeld;
            foreach (string button in (string[])["Grant", "Withdraw"])
                BindButton(Need<Button>($"{control}/{button}"), () =>
                {
                    _authorityDic[office] ^= bit;
                    ShowOfficialAuthority(row, office);
                });
        }
    }
}
