namespace Orrin.Data.Tables;

/// <summary>A button of the item tip.</summary>
public class ItemBtn : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>A link's id, or one of the tip's own actions, such as "use".</summary>
    public string iBtnName { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ItemBtn")]
public class ItemBtnData : TemplateDict<int, ItemBtn>;
