namespace Orrin.Client.Quests;

public sealed partial class Interruptions
{
    /// <summary>The place of one of them in the queue.</summary>
    public sealed class Turn
    {
        private readonly PanelLogic? _own;

        internal Turn(Speech kind, Action show, Action? hide, Func<bool>? isStillTrue, PanelLogic? own, bool goesOn)
        {
            (Kind, Show, Hide, IsStillTrue, _own, GoesOn) = (kind, show, hide, isStillTrue, own, goesOn);
            Left = Manners.Lasts;
        }

        internal Speech Kind { get; }
        internal Manners Manners => Manners.Of(Kind);
        internal Action Show { get; }
        internal Action? Hide { get; }
        internal Func<bool>? IsStillTrue { get; }

        /// <summary>What kind of window it opens, if it does.</summary>
        internal Type? Window { get; set; }

        /// <summary>The window in which it shows. Until its turn has come, another may use that which it opens.</summary>
        [LiveResult]
        internal PanelLogic? Own => _own.OrNull() ?? (IsShown && Window != null ? UIManager.GetPanelScript(Window.Name) : null);

        /// <summary>Whether it comes before its like.</summary>
        internal Func<bool>? IsFirst { get; set; }

        /// <summary>What another player asks about, and who he is, or what the game offers in the same box; others have none.</summary>
        internal string? Matter { get; set; }

        /// <summary>So long he waits; then he is told that there is no answer.</summary>
        internal double Until { get; set; } = double.PositiveInfinity;
        internal Action? Miss { get; set; }

        /// <summary>It has been there before, and needs no pause.</summary>
        internal bool GoesOn { get; set; }

        /// <summary>Since when it shows, and for how many seconds it still may from then on.</summary>
        internal double Since { get; set; }
        internal double Left { get; set; }
        internal double Asked { get; } = Now;

        /// <summary>When it goes by itself, as it shows now.</summary>
        internal double Ends => Math.Min(Until, Since + Left);

        public bool IsShown { get; internal set; }
        public bool IsOver { get; internal set; }

        /// <summary>There is something new in it: it may stay as long as at its beginning.</summary>
        public void Renew() => (Since, Left) = (Now, Manners.Lasts);

        /// <summary>Something else has taken its place, and it comes again.</summary>
        internal void GiveWay()
        {
            if (IsShown)
                SendBack(this);
        }

        /// <summary>It has gone, or isn't wanted any more.</summary>
        public void End()
        {
            if (IsOver)
                return;
            IsOver = true;
            s_turns.Remove(this);
            // What ends as it comes, such as a card, keeps the others waiting as long as its window is there.
            if (IsShown && Hide != null && Manners.Pause > 0)
                s_spoken = Now;
            IsShown = false;
        }
    }
}
