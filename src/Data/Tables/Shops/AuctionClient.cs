using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A category of the auction house.</summary>
public class AuctionClient : ITemplate<int>
{
    /// <summary>Its number, from 1.</summary>
    public int ID { get; set; }
    public string name { get; set; } = "";
    public string sign { get; set; } = "";
    public List<FClassify> fClassifys { get; set; } = [];

    public int GetKey() => ID;
}

/// <summary>A category within a category.</summary>
public class FClassify
{
    /// <summary>Its number, from 1.</summary>
    public int ID { get; set; }
    public string name { get; set; } = "";

    /// <summary>The digits with which the trade categories below it begin.</summary>
    public string sign { get; set; } = "";
    public List<Child> childs { get; set; } = [];
}

/// <summary>
/// One choice below a category, such as the slot or the career. A trade category consists of the category's sign and one code for each
/// choice.
/// </summary>
public class Child
{
    /// <summary>The number of options.</summary>
    public int count { get; set; }

    /// <summary>The number of digits in a code.</summary>
    public int numCount { get; set; }

    /// <summary>How many codes an option spans.</summary>
    public int increase { get; set; }

    /// <summary>The first code.</summary>
    public int begin { get; set; }

    /// <summary>The first part of the keys for the names of the options.</summary>
    public string str { get; set; } = "";
}

/// <summary>Where a trade category stands in the auction window. Tabs count from 0.</summary>
public record AuctionTab(int first, int second, AuctionClient auctionData);

[Asset("AuctionClient")]
public class AuctionClientData : TemplateDict<int, AuctionClient>
{
    public AuctionClient? GetTpl(int fid) => Find(fid);

    /// <summary>The tab that shows a trade category; null when none does.</summary>
    public AuctionTab? GetTabBySign(long sign)
    {
        string digits = $"{sign}";
        return (from category in data
                from inner in category.fClassifys
                where inner.childs.Count > 0 && digits.StartsWith(inner.sign, StringComparison.Ordinal)
                    && digits.Length == inner.sign.Length + inner.childs.Sum(static block => block.numCount)
                select new AuctionTab(category.ID - 1, inner.ID - 1, category)).FirstOrDefault();
    }
}
