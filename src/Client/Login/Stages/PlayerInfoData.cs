namespace Orrin.Client.Login;

/// <summary>What the account's service gave for the shop.</summary>
public static class PlayerInfoData
{
    /// <summary>Goes with the receipts of purchases.</summary>
    public static string mXAuth { get; set; } = "";
}
