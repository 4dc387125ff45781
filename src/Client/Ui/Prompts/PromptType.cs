using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

/// <summary>Describes a question or a tip. <see cref="QuestionPanel{TBox}"/> disposes of questions.</summary>
public sealed class PromptType : IObject, IDisposable
{
    /// <summary>Called with the question that was answered.</summary>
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

    /// <summary>The title's text. <see cref="SystemPrompt"/> also accepts its key.</summary>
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

    /// <summary>The text of the input field.</summary>
    public string inputParam = "";

    /// <summary>The labels of the buttons or their keys; empty for the default.</summary>
    public string sureText = "";
    public string cancelText = "";

    /// <summary>Whether a click outside the box closes a <see cref="SystemPrompt"/>.</summary>
    public bool bSpaceCancel;

    /// <summary>Whether it is also shown above the loading window, and no other question replaces it.</summary>
    public bool isLasting;

    /// <summary>Whether a question of another player is shown although the player is busy.</summary>
    public bool isUrgent;

    /// <summary>The request in the queue, for a question of another player or an offer; null for the game's own questions.</summary>
    internal Quests.Interruptions.Request? request;

    /// <summary>Returns false when the answer isn't needed any more; null if it always is.</summary>
    public Func<bool>? isNeeded;

    /// <summary>When a question of another player counts as refused at the latest, in the world's real time.</summary>
    public double end;

    /// <summary>Whether the player can choose not to be reminded again.</summary>
    public bool isSaveTip;

    /// <summary>
    /// After how many seconds the box closes by itself, counted on the cancel button or on the confirm button. With 0, the
    /// game's own questions have no such limit.
    /// </summary>
    public int limitTimeToClose;
    public int limitTimeToSure;
    public Action? limitTimeCallBack;

    public PromptType() => Reset();

    /// <summary>Sets <see cref="layer"/>, which has no effect.</summary>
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
        (okParam, cancelParam, request) = (null, null, null);
    }

    public void Dispose() => PoolManagerUtils.PushObject(PoolManagerUtils.PoolKey.Object_PromptType, this);
}
