/*
 * Sets up five draggable pieces, each with its own target position and the same picture as that
 * target, and reacts whenever one reports that it has arrived. A placed piece shows "Over" for 1.2
 * seconds, while the last one leaves it showing and wins the game.
 */
using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Quests.Games;

/// <summary>A puzzle: the player puts a clay bear together from five pieces.</summary>
[Layout("TaskGamePanel/Bear")]
public sealed class BearGame : TaskGame
{
    private const int Pieces = 5;
    private const string PraiseTimer = nameof(PraiseTimer);
    private const double PraiseSeconds = 1.2;

    private readonly List<DragUIObj> _pieces = [];

    protected override void OnOpen(params object?[] args)
    {
        for (int i = 0; i < Pieces; i++)
        {
            var piece = Need<DragUIObj>($"bear{i}");
            piece.target = new Vector3(Need($"target{i}").Area!.AnchoredPosition, 0);
            piece.reachTargetAction = ReachTarget;
            foreach (string name in (string[])[$"bear{i}", $"target{i}"])
                BindImage(Need<Image>(name), $"{ResourceDefine.UITexPath}SmallGame/Bear_{i}");
            _pieces.Add(piece);
        }
    }

    protected override void OnClose()
    {
        TimerManager.Destroy(PraiseTimer);
        DestoryImageMaterial();
    }

    private void ReachTarget()
    {
        Need("Over").Active = true;
        if (_pieces.TrueForAll(static piece => piece.reachTarget))
        {
            // A timer from an earlier piece may still be running and would hide "Over" after the
            // win.
            TimerManager.Destroy(PraiseTimer);
            Win();
            return;
        }

        TimerManager.AddDelayTimer(PraiseTimer, PraiseSeconds, _ => Need("Over").Active = false);
    }
}
