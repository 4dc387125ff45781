using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    private const double TipInterval = 0.3;
    private const double BannerSeconds = 2;

    /// <summary>How much of its way a tip rises at the window's edge.</summary>
    private const float AsideRise = 0.3f;

    /// <summary>What the last banner by <see cref="AddSysText"/> says, while it shows.</summary>
    private string _lastValue = "";

    private readonly Queue<string> _systemTipQueue = [];
    private readonly Queue<string> _gameTipQueue = [];

    /// <summary>Tells the player what an action of his brought, or why it didn't work.</summary>
    public static void ShowMsgTips(string strContent, PromptType.Style style = PromptType.Style.NONE) =>
        Window?.AddTip(strContent, isSystem: true);

    /// <summary>Tells the player what happens in the game.</summary>
    /// <param name="isSystem">As a banner, and at once.</param>
    public static void ShowNoneSystemText(string content, bool isSystem = false)
    {
        if (isSystem)
            Window?.ShowBanner(content);
        else
            Window?.AddTip(content, isSystem: false);
    }

    /// <summary>Shows a banner, unless the one before says the same.</summary>
    public static void AddSysText(string? value)
    {
        if (value == null || Window is not { } window || value == window._lastValue)
            return;
        window._lastValue = value;
        window.ShowBanner(value);
    }

    /// <summary>Queues a tip. Of several equal ones that wait, the player sees one.</summary>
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
            yield return Pause(TipInterval);

            // What merely happens in the game doesn't cross a window that the player reads.
            bool isAside = !isSystem && UIManager.IsWorldCovered;
            var place = Need(isSystem ? "systemTipLocation" : isAside ? "asideTipLocation" : "gameTipLocation");
            string text = queue.Dequeue();
            if (Take(PoolManagerUtils.PoolKey.Prefab_SystemTextTip, place) is not { } tip)
                continue;

            // A film hides the whole window.
            tip.GetComponentBelow<Text>(includeInactive: true)!.Content = TextManager.GetString(text);
            Rise(PoolManagerUtils.PoolKey.Prefab_SystemTextTip, tip, isAside ? AsideRise : 1);
        }
    }

    private void ShowBanner(string text)
    {
        var stack = Need("SysFuncBG/Content");
        if (Take(PoolManagerUtils.PoolKey.Prefab_SystemTextFunc, stack) is not { } banner)
            return;
        banner.FindBelow("AnounceTip")!.GetComponent<Text>()!.Content = TextManager.GetString(text);
        ShowFor(BannerSeconds, PoolManagerUtils.PoolKey.Prefab_SystemTextFunc, stack, banner, () => _lastValue = "");
    }
}
