/*
 * Shows three characters side by side, each with an Attacker that keeps its attacks going. The
 * first frame prepares the sparks and triggers the first attack. From then on the clips drive
 * everything: their hit events place and restart the sparks, and their end events trigger the next
 * attack. A clip without an end event would therefore stop its character's sequence.
 */
using System.Numerics;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>
/// A character of each career plays its attacks one after the other, with cross-fades between them. Sparks fly at the clips' hit events.
/// </summary>
public sealed class BlowsStage : Stage
{
    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 2.6f, -8.5f), new(0, 1, 0), 36);
        string[] heroes = ["11", "22", "31"];
        // The middle one stands at x = 0, the others at -3 and 3.
        for (int i = 0; i < heroes.Length; i++)
            ModelShelf.Show("Prefabs/MainRole/" + heroes[i], new((i - 1) * 3, 0, 0), facing: 215).AddComponent<Attacker>();
    }

    /// <summary>Receives the events of the clips.</summary>
    private sealed class Attacker : Component
    {
        /// <summary>
        /// Names of triggers in the animator, in the order of play.
        /// </summary>
        private static readonly string[] s_attacks = ["attack1", "attack2", "attack3", "skill1", "skill2", "skill3", "skill4"];

        private int _nextAttack;
        private ParticleSystem? _sparks;

        public void OnSkillHit(ClipEvent hit)
        {
            // A hit can only be shown once the first frame has made the sparks.
            if (_sparks == null)
                return;
            // The sparks' node isn't attached to the character, so it is moved at each hit to a
            // point in front of the chest.
            _sparks.Node.Position = Node.Position + Node.Forward * 1.3f + Vector3.UnitY * 1.1f;
            _sparks.Restart();
        }

        /// <summary>From this moment the next attack may start.</summary>
        public void OnAttackEnd(ClipEvent end) => Attack();

        protected override void OnFirstFrame()
        {
            // One system serves all hits of this character. It emits nothing continuously; each
            // restart throws a burst of 26.
            _sparks = new Node("sparks").AddComponent<ParticleSystem>();
            _sparks.Stop();
            (_sparks.PlaysOnActivation, _sparks.Loops, _sparks.Burst, _sparks.Emission, _sparks.Duration) = (false, false, 26, 0, 0.2f);
            (_sparks.StartLifetime, _sparks.StartSpeed, _sparks.StartSize, _sparks.Stretch, _sparks.Gravity, _sparks.Angle) =
                (0.4f, 4, 0.05f, 0.9f, 6, 80);
            (_sparks.StartColor, _sparks.EndColor) = (new(1, 0.85f, 0.5f), new(1, 0.4f, 0.1f, 0));
            _sparks.Material = new Material("Effect/Particle Add") { MainTexture = ModelShelf.Spot() };
            ModelShelf.ReplaceClip(Node, "IdleT0", "IdleT2");
            Attack();
        }

        private void Attack()
        {
            // The remainder wraps the index: after skill4, number 6, number 7 gives attack1 again.
            if (Node.GetComponent<Animator>() is { } animator)
                animator.SetTrigger(Animator.Hash(s_attacks[_nextAttack++ % s_attacks.Length]));
        }
    }
}
