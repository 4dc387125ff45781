using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    private const double TipIntervalSeconds = 0.3;
    private const double BannerSeconds = 2;

    /// <summary>Tips at the edge of the screen only rise by this share of the usual distance.</summary>
    private const float RiseAtEdge = 0.3f;

    /// <summary>The last text from <see cref="AddSysText"/> and its banner; null once that banner has disappeared.</summary>
    private (string Text, Node Banner)? _lastBanner;

    private readonly Queue<string> _systemTipQueue = [];
    private readonly Queue<string> _gameTipQueue = [];

    /// <summary>Shows a tip, such as the result of an action.</summary>
    public static void ShowMsgTips(string strContent, PromptType.Style style = PromptType.Style.NONE) =>
        Window?.AddTip(strContent, isSystem: true);

    /// <summary>Shows a tip or a banner.</summary>
    /// <param name="isSystem">Whether to show a banner at once, without waiting for other tips.</param>
    public static void ShowNoneSystemText(string content, bool isSystem = false)
    {
        if (isSystem)
            Window?.ShowBanner(content);
        else
            Window?.AddTip(content, isSystem: false);
    }

    /// <summary>Shows a banner, unless the last one from here has the same text and is still there.</summary>
    public static void AddSysText(string? value)
    {
        if (value != null && Window is { } window && value != window._lastBanner?.Text && window.ShowBanner(value).OrNull() is { } banner)
            window._lastBanner = (value, banner);
    }

    /// <summary>Adds a tip to those that are waiting, unless the same one is among them.</summary>
    public void AddSystemText(PromptType? value, bool isSystem) => AddTip(value?.content, isSystem);

    private void AddTip(string? text, bool isSystem)
    {
        if (text == null || _systemTipQueue.Contains(text) || _gameTipQueue.Contains(text))
            return;
        var queue = isSystem ? _systemTipQueue : _gameTipQueue;
        queue.Enqueue(text);
        if (queue.Count == 1)
            StartRoutine(ShowTips(queue, isSystem));
    }

    private IEnumerator<Wait?> ShowTips(Queue<string> queue, bool isSystem)
    {
        while (queue.Count > 0)
        {
            yield return Pause(TipIntervalSeconds);

            // Game tips show at the edge while something covers the world, so that they don't cover its text.
            bool isAtEdge = !isSystem && UIManager.IsWorldCovered;
            var parent = Need(isSystem ? "systemTipLocation" : isAtEdge ? "asideTipLocation" : "gameTipLocation");
            string text = queue.Dequeue();
            if (Take(PoolManagerUtils.PoolKey.Prefab_SystemTextTip, parent) is not { } tip)
                continue;

            // Also finds the inactive text: the whole window is hidden during cutscenes.
            tip.GetComponentBelow<Text>(includeInactive: true)!.Content = TextManager.GetString(text);
            Rise(PoolManagerUtils.PoolKey.Prefab_SystemTextTip, tip, isAtEdge ? RiseAtEdge : 1);
        }
    }

    private Node? ShowBanner(string text)
    {
        var stack = Need("SysFuncBG/Content");
        if (Take(PoolManagerUtils.PoolKey.Prefab_SystemTextFunc, stack) is not { } banner)
            return null;
        banner.FindBelow("AnounceTip")!.GetComponent<Text>()!.Content = TextManager.GetString(text);
        ShowFor(BannerSeconds, PoolManagerUtils.PoolKey.Prefab_SystemTextFunc, stack, banner, () =>
        {
            if (_lastBanner?.Banner == banner)
                _lastBanner = null;
        });
        return banner;
    }
}
