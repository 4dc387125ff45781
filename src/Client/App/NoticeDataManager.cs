namespace Orrin.Client.App;

/// <summary>Marks on a page of the user agreement.</summary>
public enum EnumNoticeIcon
{
    None = 0,
    Notice = 1,
    Activity = 2,
    New = 3,
    Gift = 4,
    Hot = 5,
    LimitedTime = 6,
}

/// <summary>A notice, or a page of the user agreement.</summary>
public sealed class NoticeInfo
{
    public int index;
    public string strName = "";
    public EnumNoticeIcon[] sIcon = [];
    public string strText = "";
    public string state = "";
}

/// <summary>What the login window has to tell its players.</summary>
public static class NoticeDataManager
{
    public static List<NoticeInfo> NoticeInfos { get; } = [];

    public static List<NoticeInfo> Protocol { get; } = [];
}
