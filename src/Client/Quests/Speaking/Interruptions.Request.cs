namespace Orrin.Client.Quests;

public sealed partial class Interruptions
{
    /// <summary>A request in the queue.</summary>
    public sealed class Request
    {
        private readonly PanelLogic? _ownPanel;

        internal Request(Speech kind, Action show, Action? hide, Func<bool>? isStillTrue, PanelLogic? own, bool isResumed)
        {
            (Kind, Show, Hide, IsStillTrue, _ownPanel, IsResumed) = (kind, show, hide, isStillTrue, own, isResumed);
            RemainingSeconds = Rules.MaxSeconds;
        }

        internal Speech Kind { get; }
        internal SpeechRules Rules => SpeechRules.Of(Kind);
        internal Action Show { get; }
        internal Action? Hide { get; }
        internal Func<bool>? IsStillTrue { get; }

        /// <summary>The type of the window that it opens, if the request names one.</summary>
        internal Type? Window { get; set; }

        /// <summary>
        /// The window that shows the request. A window that the request opens itself only counts while the request is shown, since another
        /// request may use that window before.
        /// </summary>
        [LiveResult]
        internal PanelLogic? Panel => _ownPanel.OrNull() ?? (IsShown && Window != null ? UIManager.GetPanelScript(Window.Name) : null);

        /// <summary>Whether it is shown before others of its kind.</summary>
        internal Func<bool>? HasPriority { get; set; }

        /// <summary>Identifies a request that was made with <see cref="AskFor{T}"/>; null for all others.</summary>
        internal string? Key { get; set; }

        /// <summary>The time at which it expires at the latest. <see cref="Expired"/> is called when it expires.</summary>
        internal double Until { get; set; } = double.PositiveInfinity;
        internal Action? Expired { get; set; }

        /// <summary>Whether it may continue without a pause.</summary>
        internal bool IsResumed { get; set; }

        /// <summary>When it was shown last, and for how many seconds it may be shown from then on.</summary>
        internal double ShownAt { get; set; }
        internal double RemainingSeconds { get; set; }
        internal double RequestedAt { get; } = Now;

        /// <summary>For how many seconds a question was shown: until it was last hidden, and in total.</summary>
        internal double ShownBefore { get; set; }
        internal double ShownSeconds => ShownBefore + (IsShown ? Now - ShownAt : 0);

        /// <summary>When it will be hidden automatically.</summary>
        internal double EndsAt => Math.Min(Until, ShownAt + RemainingSeconds);

        public bool IsShown { get; internal set; }
        public bool IsOver { get; internal set; }

        /// <summary>Restarts its time, since it now shows something new.</summary>
        public void Renew() => (ShownAt, RemainingSeconds) = (Now, Rules.MaxSeconds);

        /// <summary>Hides it for something else. It may be shown again later.</summary>
        internal void Suspend()
        {
            if (IsShown)
                Postpone(this);
        }

        /// <summary>Ends the request, because it was closed or isn't needed any more.</summary>
        public void End()
        {
            if (IsOver)
                return;
            IsOver = true;
            s_requests.Remove(this);
            // Requests without "Hide" end as soon as they are shown. Their windows themselves keep the others waiting.
            if (IsShown && Hide != null && Rules.QuietSeconds > 0)
                s_lastEnd = Now;
            IsShown = false;
        }
    }
}
