using Orrin.Client.Combat;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

public static partial class ModelUIFactory
{
    /// <summary>The record of a model in a window.</summary>
    public class UIModelInfo
    {
        /// <summary>The stage.</summary>
        public Node? oRoot;
        public Camera? camera;

        /// <summary>The texture that the camera renders to; null for a stage that the main camera shows.</summary>
        public RenderTexture? rtexture;
        public Node? oModel;

        /// <summary>The picture's material, if the window has set one.</summary>
        public Material? material;

        /// <summary>The mark beside the model.</summary>
        public Node? markObj => Marks.Count > 0 ? Marks[0] : null;

        internal List<Node> Marks { get; } = [];

        /// <summary>The widget that shows the picture.</summary>
        internal RawImage? Window;

        /// <summary>The latest request. Answers to earlier ones are dropped.</summary>
        internal object? PendingRequest;

        /// <summary>Plays the model's greeting, if it has one.</summary>
        public void Greet() => ShowEffects()?.SetTrigger(Animator.Hash("Show"));

        /// <summary>Enables the effects of the model's animations. Returns its animator; null for a model without one.</summary>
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

    /// <summary>The record of several models in a window.</summary>
    public sealed class UIModelsInfo : UIModelInfo
    {
        public Node?[] oModels = [];
    }
}
