namespace Orrin.Client.Ui;

/// <summary>Everything that passes over the screen without asking: tips, broadcasts, banners, speakers, the barrage.</summary>
public sealed partial class SystemText : PanelLogic
{
    /// <summary>What a passing broadcast brings along.</summary>
    public enum BroadcastType
    {
        Normal = 0,
        RedPacket = 1,
        UnKnow = 2,
    }

    /// <summary>A tip by the game: what happened, or why something didn't.</summary>
    /// <param name="isSystem">Shows it as a banner at once.</param>
    public static void ShowNoneSystemText(string content, bool isSystem = false) => Unbuilt.Here();

    /// <summary>A tip that floats up, after those that wait.</summary>
    public static void ShowMsgTips(string strContent, PromptType.Style style = PromptType.Style.NONE) => Unbuilt.Here();

    /// <summary>Sends a line across the top of the screen, after those that wait.</summary>
    public static void AddBroadcast(string? value) => Unbuilt.Here();

    /// <summary>Shows a banner, unless the last one said the same.</summary>
    public static void AddSysText(string? value) => Unbuilt.Here();

    public void AddSystemText(PromptType? value, bool isSystem) => Unbuilt.Here();

    public void AddBroadcastText(string? value, int type = 0) => Unbuilt.Here();

    public void AddImportantBroadText(string? value) => Unbuilt.Here();

    public void AddGreatBroadText(string? value) => Unbuilt.Here();

    public void AddBroadText(string? value, string effectID = "", BroadcastType type = BroadcastType.Normal) => Unbuilt.Here();

    /// <summary>Ends all screen effects.</summary>
    public void ClearEffectIDic() => Unbuilt.Here();
}
