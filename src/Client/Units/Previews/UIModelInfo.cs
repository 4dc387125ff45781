using Orrin.Client.Combat;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

public static partial class ModelUIFactory
{
    /// <summary>What a window keeps of the body that it shows.</summary>
    public class UIModelInfo
    {
        /// <summary>The stage.</summary>
        public Node? oRoot;
        public Camera? camera;

        /// <summary>The picture that the camera makes; null for a stage that the main camera sees.</summary>
        public RenderTexture? rtexture;
        public Node? oModel;

        /// <summary>The picture is shown with it, when the window has set one.</summary>
        public Material? material;

        /// <summary>The mark that floats beside the body.</summary>
        public Node? markObj => Marks.Count > 0 ? Marks[0] : null;

        internal List<Node> Marks { get; } = [];

        /// <summary>The widget that shows the picture.</summary>
        internal RawImage? Window;

        /// <summary>What is on its way. An earlier answer comes too late.</summary>
        internal object? Awaited;

        /// <summary>Lets the body show itself, if it knows how.</summary>
        public void Greet() => ShowEffects()?.SetTrigger(Animator.Hash("Show"));

        /// <summary>
        /// From now on the body's movements show their effects, too. Answers what moves it; null for a body that doesn't move.
        /// </summary>
        [LiveResult]
        public Animator? ShowEffects()
        {
            if (oModel.OrNull()?.GetComponentBelow<Animator>(includeInactive: true) is not { } animator)
                return null;
            if (camera.OrNull() is { } view)
                view.BaseMask |= GameLayer.Mask_UIEffect;
            animator.TellsEvents = true;
            animator.Node.GetOrAddComponent<UIModelFrameEvent>();
            return animator;
        }
    }

    /// <summary>The same for several bodies.</summary>
    public sealed class UIModelsInfo : UIModelInfo
    {
        public Node?[] oModels = [];
    }
}
