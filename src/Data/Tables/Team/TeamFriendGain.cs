using System.Linq;

namespace Orrin.Data.Tables;

public class TeamFriendGainTpl : ITemplate<int>
{
    public int FriendNum { get; set; }
    public string BuffID { get; set; } = "";
    public int ID { get; set; }
    public int AddHpRate { get; set; }
    public int AddExpRate { get; set; }

    public int GetKey() => FriendNum;
}

/// <summary>What friends in a team add to one another, by their number.</summary>
[Asset("TeamFriendGain")]
public class TeamFriendGainData : TemplateDict<int, TeamFriendGainTpl>
{
    public TeamFriendGainTpl? GetTpl(int count) => Find(count);

    /// <summary>What so many friends add to health and experience, in percent. Whoever has a close friend gets more out of any company.</summary>
    /// <param name="closest">How close the player is to his best friend, in the team or not.</param>
    public (int Health, int Experience) Of(int friends, int closest)
    {
        const int close = 10;
        TeamFriendGainTpl?[] rows = friends == 0 ? [] : [GetTpl(friends), closest >= close ? GetCeilTpl(closest) : null];
        return (rows.Sum(static row => row?.AddHpRate ?? 0), rows.Sum(static row => row?.AddExpRate ?? 0));
    }

    /// <summary>The row for at least so many, also when they are fewer than the first row's.</summary>
    public TeamFriendGainTpl? GetCeilTpl(int count) =>
        data.Where((row, i) => i == data.Length - 1 || (row.FriendNum <= count && data[i + 1].FriendNum > count)).FirstOrDefault();
}
