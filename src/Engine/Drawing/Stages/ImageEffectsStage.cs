/*
 * Builds the meadow, lowers its sun and adds three effects to the camera's node, each of which
 * turns a source picture into a destination picture. Glow and Rays work in two borrowed pictures
 * of a quarter of the width and height, draw back and forth between them to blur, and return both
 * before they end. Rim needs a single draw. Rays and Rim set their own Order, while Glow keeps the
 * inherited one.
 */
using System.Numerics;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>The meadow with bloom, sun shafts and a vignette.</summary>
public sealed class ImageEffectsStage : Stage
{
    public override void Build()
    {
        // The meadow has to be built first, because the next lines look up the camera by its tag
        // and the sun by its name, and a missing one would end in a null reference.
        new MeadowStage().Build();
        var camera = World.Current.FindByTag("MainCamera")!.GetComponent<Camera>()!;
        var sun = World.Current.Find("sun")!;
        sun.EulerAngles = new(14, 170, 0);
        camera.HasDepthTexture = true;
        camera.Node.AddComponent<Glow>();
        camera.Node.AddComponent<Rays>().Sun = sun;
        camera.Node.AddComponent<Rim>();
    }

    private sealed class Glow : ImageEffect
    {
        private readonly Material _bright = new("Vururodidi/Effect/BrightPassFilter2");
        private readonly Material _blur = new("Vururodidi/Effect/BlurAndFlares");
        private readonly Material _blend = new("Vururodidi/Effect/BlendForBloom");

        protected internal override void OnPicture(RenderTexture source, RenderTexture? destination)
        {
            var bloom = Pictures.Borrow(source.Width / 4, source.Height / 4);
            var buffer = Pictures.Borrow(source.Width / 4, source.Height / 4);
            _bright.Set("_Threshhold", new Vector4(0.62f));
            Pictures.Draw(source, bloom, _bright, 1);
            // Each round blurs along y into the buffer and along x back again, so the newest
            // result is in bloom after every round. The offsets widen with i, along y from 1/160
            // to 3/160.
            for (int i = 1; i <= 3; i++)
            {
                _blur.Set("_Offsets", new Vector4(0, i / 160f, 0, 0));
                Pictures.Draw(bloom, buffer, _blur, 4);
                _blur.Set("_Offsets", new Vector4(i / 280f, 0, 0, 0));
                Pictures.Draw(buffer, bloom, _blur, 4);
            }

            _blend.Set("_Intensity", 0.9f);
            // Here the small picture is the source of the draw and the full one goes in as
            // _ColorBuffer; Rays does it the other way round.
            _blend.Set("_ColorBuffer", source);
            Pictures.Draw(bloom, destination, _blend, 0);
            Pictures.Return(bloom);
            Pictures.Return(buffer);
        }
    }

    private sealed class Rays : ImageEffect
    {
        private readonly Material _material = new("Vururodidi/Effect/SunShaftsComposite");

        public Node? Sun { get; set; }

        public override int Order => 1;

        protected internal override void OnPicture(RenderTexture source, RenderTexture? destination)
        {
            var camera = Node.GetComponent<Camera>()!;
            // The sun's node only gives a direction, so a point 500 units from the camera, against
            // the sun's forward axis, serves as its place.
            var sunPosition = camera.WorldToViewport(Node.Position - Sun!.Forward * 500);
            _material.Set("_SunPosition", new Vector4(sunPosition.X, sunPosition.Y, sunPosition.Z, 0.75f));
            _material.Set("_SunThreshold", new Vector4(0.6f, 0.6f, 0.6f, 1));
            var shafts = Pictures.Borrow(source.Width / 4, source.Height / 4);
            var buffer = Pictures.Borrow(source.Width / 4, source.Height / 4);
            Pictures.Draw(source, shafts, _material, 2);
            for (int i = 1; i <= 4; i++)
            {
                _material.Set("_BlurRadius4", new Vector4(0.02f * i, 0.02f * i, 0, 0));
                // A draw can't read the picture it writes, so the two change roles after each
                // round and shafts names the newest one.
                Pictures.Draw(shafts, buffer, _material, 1);
                (shafts, buffer) = (buffer, shafts);
            }

            _material.Set("_SunColor", sunPosition.Z > 0 ? new Color(1, 0.85f, 0.6f) : Color.Black);
            _material.Set("_ColorBuffer", shafts);
            Pictures.Draw(source, destination, _material, 0);
            Pictures.Return(shafts);
            Pictures.Return(buffer);
        }
    }

    private sealed class Rim : ImageEffect
    {
        private readonly Material _material = new("Vururodidi/Effect/Vignetting");

        public override int Order => 2;

        protected internal override void OnPicture(RenderTexture source, RenderTexture? destination) =>
            Pictures.Draw(source, destination, _material);
    }
}
