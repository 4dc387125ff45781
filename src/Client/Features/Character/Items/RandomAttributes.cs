using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Character;

/// <summary>The random attributes of a bian stone, from the item's own table.</summary>
internal static class RandomAttributes
{
    public const string Table = "random_pak_rec";

    /// <summary>The attributes' ids by group.</summary>
    /// <param name="leavingRow">A row that is being removed, to skip.</param>
    public static Dictionary<int, List<int>> Read(IGameObject obj, int leavingRow = -1)
    {
        var groups = new Dictionary<int, List<int>>();
        for (int row = 0; row < obj.GetTableRows(Table); row++)
        {
            if (row == leavingRow || !obj.QueryTableInt(Table, row, 0, out int package) || !obj.QueryTableInt(Table, row, 1, out int group))
                continue;
            if (!groups.TryGetValue(group, out List<int>? packages))
                groups.Add(group, packages = []);
            packages.Add(package);
        }
        return groups;
    }
}
