using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

/// <summary>Describes one prompt or tip. Made by <see cref="Take"/>; whoever shows it disposes of it.</summary>
public sealed class PromptType : IObject, IDisposable
{
    /// <summary>An answer of the player, or a click; hears the description that was shown.</summary>
    public delegate void CallFunction(PromptType data);

    public enum Style
    {
        OK = 0,
        CANCEL_OK = 1,
        InputStr = 2,
        InputInt = 3,
        InputFloat = 4,
        InputAlphanumeric = 5,
        SUCCESS = 6,
        FAILED = 7,
        NONE = 8,
        BATTLEABILITY = 9,
    }

    public int layer;

    /// <summary>A text or the key of one.</summary>
    public string title = "";
    public string content = "";
    public int countDownTime;
    public int maxValue;
    public int minValue;
    public CallFunction? callback_ok;
    public CallFunction? callback_cancel;
    public Style style;
    public object? okParam;
    public object? cancelParam;

    /// <summary>What the player has typed.</summary>
    public string inputParam = "";

    /// <summary>Labels of the buttons, or keys; empty ones are the usual.</summary>
    public string sureText = "";
    public string cancelText = "";

    /// <summary>A press outside the box closes it.</summary>
    public bool bSpaceCancel;

    /// <summary>About the connection or the end of the game: shows above everything, and only its own buttons answer it.</summary>
    public bool isLasting;

    /// <summary>Another player asks, and can't wait until the player has time.</summary>
    public bool isUrgent;

    /// <summary>For what another player wants to know, or the game offers unasked; null for the game's own questions.</summary>
    internal Quests.Interruptions.Turn? turn;

    /// <summary>False once nobody needs the answer any more; null for a question that stands by itself.</summary>
    public Func<bool>? isNeeded;

    /// <summary>When it counts as refused, by the world's real time.</summary>
    public double end;

    /// <summary>The player may ask never to be reminded again.</summary>
    public bool isSaveTip;

    /// <summary>After so many seconds the box answers by itself, as if it were cancelled or confirmed; 0 waits.</summary>
    public int limitTimeToClose;
    public int limitTimeToSure;
    public Action? limitTimeCallBack;

    public PromptType() => Reset();

    /// <summary>Whether it shows on top of others.</summary>
    public bool top
    {
        set => layer = value ? 5 : 3;
    }

    /// <summary>An empty description.</summary>
    public static PromptType Take() => PoolManagerUtils.PopObject<PromptType>(PoolManagerUtils.PoolKey.Object_PromptType) ?? new();

    public void Reset()
    {
        layer = 5;
        style = Style.NONE;
        (title, content, inputParam, sureText, cancelText) = ("", "", "", "", "");
        countDownTime = maxValue = minValue = limitTimeToClose = limitTimeToSure = 0;
        bSpaceCancel = isLasting = isUrgent = isSaveTip = false;
        (callback_ok, callback_cancel, limitTimeCallBack, isNeeded) = (null, null, null, null);
        (okParam, cancelParam, turn) = (null, null, null);
    }

    public void Dispose() => PoolManagerUtils.PushObject(PoolManagerUtils.PoolKey.Object_PromptType, this);
}
