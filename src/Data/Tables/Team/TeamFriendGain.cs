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

/// <summary>What friends in a team add to one another's health and experience.</summary>
[Asset("TeamFriendGain")]
public class TeamFriendGainData : TemplateDict<int, TeamFriendGainTpl>
{
    /// <summary>From this number on, the rows are for levels of friendship instead of numbers of friends.</summary>
    private const int FirstFriendshipLevel = 10;

    /// <summary>The percentages that a number of friends in the team adds to a player's health and experience.</summary>
    /// <param name="closest">The level of the player's closest friendship, also outside the team.</param>
    public (int Health, int Experience) GainOf(int friends, int closest)
    {
        TeamFriendGainTpl?[] rows = friends == 0 ? [] : [GetTpl(friends), closest >= FirstFriendshipLevel ? GetCeilTpl(closest) : null];
        return (rows.Sum(static row => row?.AddHpRate ?? 0), rows.Sum(static row => row?.AddExpRate ?? 0));
    }

    public TeamFriendGainTpl? GetTpl(int count) => Find(count);

    /// <summary>The row with the highest number that the count reaches. For a count below all rows it is the last one.</summary>
    public TeamFriendGainTpl? GetCeilTpl(int count) =>
        data.Where((row, i) => i == data.Length - 1 || (row.FriendNum <= count && data[i + 1].FriendNum > count)).FirstOrDefault();
}
