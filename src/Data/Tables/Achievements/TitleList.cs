using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A title that roles can bear.</summary>
public class TitleList : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The main type, within which <see cref="Index"/> counts.</summary>
    [KeyOf(typeof(TitleMainTypeData))] public int subType { get; set; }
    public int Index { get; set; }

    /// <summary>The attributes that it adds.</summary>
    [KeyOf(typeof(TitleBasePackData))] public int packageID { get; set; }

    /// <summary>How many hours it lasts, as shown to players; 0 for ever.</summary>
    public int limitTime { get; set; }

    /// <summary>Any but 0 shows the picture in place of the name.</summary>
    public int hasImageName { get; set; }
    public string imageName { get; set; } = "";
    [KeyOf(typeof(UiStringData))] public string nameText { get; set; } = "";

    /// <summary>The text that tells how to get it.</summary>
    [TextKey] public string condString { get; set; } = "";

    /// <summary>0 for all.</summary>
    public int nation { get; set; }
    public int buttonIndex { get; set; }

    /// <summary>The text in place of the remaining time; empty for the default text.</summary>
    public string LimitTimeStr { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("TitleList")]
public class TitleListData : TemplateDict<int, TitleList>
{
    public TitleList? GetAchieveData(int mainType, int index) =>
        data.FirstOrDefault(title => title.subType == mainType && title.Index == index);

    /// <summary>The titles of a main type that are available to a nation.</summary>
    public List<TitleList> GetTitleList(int mainType, int nation) => [.. OfNation(nation).Where(title => title.subType == mainType)];

    /// <summary>All titles that are available to a nation.</summary>
    public List<TitleList> GetTitleListByNation(int nation) => [.. OfNation(nation)];

    private IEnumerable<TitleList> OfNation(int nation) => data.Where(title => title.nation == 0 || title.nation == nation);
}
