using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Silk.NET.OpenGL;

namespace Orrin.Engine.Benchmarks;

/// <summary>
/// The reference scene in the fewest plain OpenGL calls that we know: everything that never changes lies ready, nothing is looked up,
/// left out or sorted.
/// </summary>
internal sealed unsafe class BareSide : IBenchmarkSide
{
    private const string Scene = """
        #version 330 core
        layout(std140) uniform Frame { mat4 Projection; vec4 Sun; };
        #ifdef VERTEX
        layout(location = 0) in vec3 inPosition;
        layout(location = 1) in vec3 inNormal;
        layout(location = 2) in vec2 inUv;
        layout(location = 3) in vec4 rowX;
        layout(location = 4) in vec4 rowY;
        layout(location = 5) in vec4 rowZ;
        layout(location = 6) in vec4 inBones;
        layout(location = 7) in vec4 inWeights;
        layout(std140) uniform Bones { vec4 Rows[192]; };
        out vec3 normal;
        out vec2 uv;
        void main()
        {
            vec4 x = rowX, y = rowY, z = rowZ;
        #ifdef SKINNED
            x = y = z = vec4(0.0);
            for (int i = 0; i < 4; i++)
            {
                int row = int(inBones[i]) * 3;
                x += Rows[row] * inWeights[i]; y += Rows[row + 1] * inWeights[i]; z += Rows[row + 2] * inWeights[i];
            }
        #endif
            vec4 p = vec4(inPosition, 1.0);
            normal = vec3(dot(x.xyz, inNormal), dot(y.xyz, inNormal), dot(z.xyz, inNormal));
            uv = inUv;
            gl_Position = Projection * vec4(dot(x, p), dot(y, p), dot(z, p), 1.0);
        }
        #else
        in vec3 normal;
        in vec2 uv;
        out vec4 result;
        uniform sampler2D Picture;
        void main() { result = texture(Picture, uv) * (0.5 + max(dot(normalize(normal), Sun.xyz), 0.0)); }
        #endif
        """;

    private const string Flat = """
        #version 330 core
        #ifdef VERTEX
        layout(location = 0) in vec2 inPosition;
        layout(location = 1) in vec2 inUv;
        layout(location = 2) in vec4 inColor;
        uniform vec4 Screen;
        out vec2 uv;
        out vec4 color;
        void main() { uv = inUv; color = inColor; gl_Position = vec4(inPosition * Screen.xy, 0.0, 1.0); }
        #else
        in vec2 uv;
        in vec4 color;
        out vec4 result;
        uniform sampler2D Picture;
        void main() { result = texture(Picture, uv) * color; }
        #endif
        """;

    private const int QuadsPerWindow = ReferenceScene.QuadsPerWindow + ReferenceScene.GlyphsPerWindow;
    private const int BonesSize = ReferenceScene.Bones * 48;

    private readonly GL _gl;
    private readonly ReferenceScene _scene;
    private readonly HashSet<ScenePart> _shown = [.. Enum.GetValues<ScenePart>()];
    private readonly uint _still, _moving, _flat, _frame, _bones, _picture, _ground, _body, _canvas, _canvasVertices;
    private readonly uint[] _kinds = new uint[ReferenceScene.Kinds];
    private readonly uint _weights;
    private readonly Vector4[] _rows = new Vector4[ReferenceScene.Characters * ReferenceScene.Bones * 3];
    private readonly FlatVertex[] _quads = new FlatVertex[ReferenceScene.Windows * QuadsPerWindow * 4];

    public BareSide(GL gl, ReferenceScene scene)
    {
        (_gl, _scene) = (gl, scene);
        (_still, _moving, _flat) = (MakeProgram(Scene, ""), MakeProgram(Scene, "#define SKINNED\n"), MakeProgram(Flat, ""));
        _weights = MakeTexture(ReferenceScene.Tiles);
        (_frame, _bones, _picture) = (gl.GenBuffer(), gl.GenBuffer(), MakeTexture());

        _ground = MakeMesh(
            [.. scene.Regions.SelectMany(Vertices)],
            [.. scene.Regions.SelectMany((region, number) => region.SubMeshes
                .SelectMany(tile => tile)
                .Select(corner => number * region.Positions.Length + corner))]);
        for (int kind = 0; kind < _kinds.Length; kind++)
        {
            _kinds[kind] = MakeMesh(Vertices(scene.KindMeshes[kind]), scene.KindMeshes[kind].Triangles);
            AddPlaces([.. scene.UnitPlaces.Where((_, unit) => unit % ReferenceScene.Kinds == kind)]);
        }

        _body = MakeMesh(Vertices(scene.Body), scene.Body.Triangles);
        (_canvas, _canvasVertices) = MakeCanvas();
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Enable(EnableCap.CullFace);
    }

    public int CallCount { get; private set; }

    public void Show(ScenePart part, bool shown) => _ = shown ? _shown.Add(part) : _shown.Remove(part);

    public void DrawFrame(float time)
    {
        CallCount = 0;
        _gl.Viewport(0, 0, (uint)Screen.Width, (uint)Screen.Height);
        _gl.DepthMask(true);
        _gl.Enable(EnableCap.DepthTest);
        _gl.Disable(EnableCap.Blend);
        _gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        WriteFrame();
        if (_shown.Contains(ScenePart.Ground))
            DrawGround();
        if (_shown.Contains(ScenePart.Units))
            DrawUnits();
        if (_shown.Contains(ScenePart.Characters))
            DrawCharacters(time);
        if (_shown.Contains(ScenePart.Widgets))
            DrawWidgets((int)(time * 60));
    }

    public void Dispose() => _gl.Dispose();

    private static SceneVertex[] Vertices(Mesh mesh) =>
    [
        .. mesh.Positions.Select((place, i) => new SceneVertex(place, mesh.Normals![i], mesh.Uv![i], mesh.BoneWeights is { } weights
            ? new(weights[i].Bone0, weights[i].Bone1, 0, 0) : default, new(0.7f, 0.3f, 0, 0))),
    ];

    private void WriteFrame()
    {
        var forward = Vector3.Normalize(-BenchmarkView.Eye);
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, forward));
        var up = Vector3.Cross(forward, right);
        var view = new Matrix4x4(
            right.X, up.X, forward.X, 0, right.Y, up.Y, forward.Y, 0, right.Z, up.Z, forward.Z, 0,
            -Vector3.Dot(right, BenchmarkView.Eye), -Vector3.Dot(up, BenchmarkView.Eye), -Vector3.Dot(forward, BenchmarkView.Eye), 1);
        var projection = view * Projections.Perspective(BenchmarkView.FieldOfView, (float)Screen.Width / Screen.Height, 0.3f, 1000);
        Span<byte> block = stackalloc byte[80];
        MemoryMarshal.Write(block, in projection);
        MemoryMarshal.Write(block[64..], new Vector4(0.4f, 0.8f, -0.4f, 0));
        _gl.BindBuffer(BufferTargetARB.UniformBuffer, _frame);
        _gl.BufferData<byte>(BufferTargetARB.UniformBuffer, block, BufferUsageARB.StreamDraw);
        _gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, _frame);
    }

    private void DrawGround()
    {
        _gl.UseProgram(_still);
        _gl.BindVertexArray(_ground);
        _gl.VertexAttrib4(3, 1f, 0f, 0f, 0f);
        _gl.VertexAttrib4(4, 0f, 1f, 0f, 0f);
        _gl.VertexAttrib4(5, 0f, 0f, 1f, 0f);
        _gl.BindTexture(TextureTarget.Texture2D, _weights);
        _gl.DrawElements(PrimitiveType.Triangles, (uint)(ReferenceScene.Tiles * _scene.Regions[0].Triangles.Length),
            DrawElementsType.UnsignedShort, null);
        CallCount++;
        _gl.BindTexture(TextureTarget.Texture2D, _picture);
    }

    private void DrawUnits()
    {
        _gl.UseProgram(_still);
        for (int kind = 0; kind < _kinds.Length; kind++)
        {
            int count = (ReferenceScene.Units - kind + ReferenceScene.Kinds - 1) / ReferenceScene.Kinds;
            _gl.BindVertexArray(_kinds[kind]);
            _gl.DrawElementsInstanced(
                PrimitiveType.Triangles, (uint)_scene.KindMeshes[kind].Triangles.Length, DrawElementsType.UnsignedShort, null, (uint)count);
            CallCount++;
        }
    }

    private void DrawCharacters(float time)
    {
        Animate(time);
        _gl.BindBuffer(BufferTargetARB.UniformBuffer, _bones);
        _gl.BufferData<Vector4>(BufferTargetARB.UniformBuffer, _rows, BufferUsageARB.StreamDraw);
        _gl.UseProgram(_moving);
        _gl.BindVertexArray(_body);
        for (int character = 0; character < ReferenceScene.Characters; character++)
        {
            _gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, _bones, character * BonesSize, BonesSize);
            _gl.DrawElements(PrimitiveType.Triangles, (uint)_scene.Body.Triangles.Length, DrawElementsType.UnsignedShort, null);
            CallCount++;
        }
    }

    private void Animate(float time)
    {
        int row = 0;
        for (int character = 0; character < ReferenceScene.Characters; character++)
        {
            var place = Matrix4x4.CreateTranslation(_scene.CharacterPlaces[character]);
            for (int bone = 0; bone < ReferenceScene.Bones; bone++)
            {
                var local = Matrix4x4.CreateFromQuaternion(ReferenceScene.Turn(character, bone, time));
                local.M42 = bone == 0 ? 0 : BenchmarkView.BoneStep;
                place = local * place;
                var matrix = _scene.Body.BindPoses![bone] * place;
                _rows[row++] = new(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
                _rows[row++] = new(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
                _rows[row++] = new(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
            }
        }
    }

    private void DrawWidgets(int frame)
    {
        int next = 0;
        for (int window = 0; window < ReferenceScene.Windows; window++)
        {
            var area = BenchmarkView.Window(window);
            for (int i = 0; i < QuadsPerWindow; i++)
            {
                var quad = BenchmarkView.Quad(area, i % ReferenceScene.QuadsPerWindow, frame);
                _quads[next++] = new(new(quad.X, quad.Y), default, uint.MaxValue);
                _quads[next++] = new(new(quad.X, quad.Top), new(0, 1), uint.MaxValue);
                _quads[next++] = new(new(quad.Right, quad.Top), Vector2.One, uint.MaxValue);
                _quads[next++] = new(new(quad.Right, quad.Y), new(1, 0), uint.MaxValue);
            }
        }

        _gl.Disable(EnableCap.DepthTest);
        _gl.Enable(EnableCap.Blend);
        _gl.BlendFunc(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha);
        _gl.Enable(EnableCap.ScissorTest);
        _gl.BindBuffer(BufferTargetARB.ArrayBuffer, _canvasVertices);
        _gl.BufferData<FlatVertex>(BufferTargetARB.ArrayBuffer, _quads, BufferUsageARB.StreamDraw);
        _gl.UseProgram(_flat);
        _gl.BindVertexArray(_canvas);
        for (int window = 0; window < ReferenceScene.Windows; window++)
        {
            var area = BenchmarkView.Window(window);
            _gl.Scissor((int)area.X + Screen.Width / 2, (int)area.Y + Screen.Height / 2, (uint)area.Width, (uint)area.Height);
            _gl.DrawElements(
                PrimitiveType.Triangles, QuadsPerWindow * 6, DrawElementsType.UnsignedShort,
                (void*)(window * QuadsPerWindow * 6 * sizeof(ushort)));
            CallCount++;
        }

        _gl.Disable(EnableCap.ScissorTest);
    }

    private uint MakeProgram(string text, string defines)
    {
        uint program = _gl.CreateProgram();
        foreach (var (type, define) in new[] { (ShaderType.VertexShader, "#define VERTEX\n"), (ShaderType.FragmentShader, "") })
        {
            uint shader = _gl.CreateShader(type);
            _gl.ShaderSource(shader, text.Insert(text.IndexOf('\n') + 1, define + defines));
            _gl.CompileShader(shader);
            _gl.AttachShader(program, shader);
        }

        _gl.LinkProgram(program);
        if (_gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException(_gl.GetProgramInfoLog(program));
        _gl.UseProgram(program);
        _gl.Uniform4(_gl.GetUniformLocation(program, "Screen"), 2f / Screen.Width, 2f / Screen.Height, 0, 0);
        uint bones = _gl.GetUniformBlockIndex(program, "Bones");
        if (bones != uint.MaxValue)
            _gl.UniformBlockBinding(program, bones, 1);
        return program;
    }

    private uint MakeTexture(uint pictures = 1)
    {
        uint texture = _gl.GenTexture();
        _gl.BindTexture(TextureTarget.Texture2D, texture);
        _gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, 64, 64 * pictures, 0,
            PixelFormat.Rgba, PixelType.UnsignedByte, null);
        _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        return texture;
    }

    private uint MakeMesh(SceneVertex[] vertices, int[] triangles)
    {
        uint array = _gl.GenVertexArray();
        _gl.BindVertexArray(array);
        MakeBuffer<SceneVertex>(BufferTargetARB.ArrayBuffer, vertices);
        MakeBuffer<ushort>(BufferTargetARB.ElementArrayBuffer, [.. triangles.Select(index => (ushort)index)]);
        Point<SceneVertex>(0, 3, 0);
        Point<SceneVertex>(1, 3, 12);
        Point<SceneVertex>(2, 2, 24);
        Point<SceneVertex>(6, 4, 32);
        Point<SceneVertex>(7, 4, 48);
        return array;
    }

    /// <summary>Adds a place for each copy of the mesh that was made last.</summary>
    private void AddPlaces(Matrix4x4[] places)
    {
        MakeBuffer<Matrix4x4>(BufferTargetARB.ArrayBuffer, [.. places.Select(Matrix4x4.Transpose)]);
        for (uint row = 0; row < 3; row++)
        {
            Point<Matrix4x4>(3 + row, 4, (int)row * 16);
            _gl.VertexAttribDivisor(3 + row, 1);
        }
    }

    private (uint Array, uint Vertices) MakeCanvas()
    {
        uint array = _gl.GenVertexArray();
        _gl.BindVertexArray(array);
        uint vertices = MakeBuffer<FlatVertex>(BufferTargetARB.ArrayBuffer, _quads);
        MakeBuffer<ushort>(
            BufferTargetARB.ElementArrayBuffer,
            [.. Enumerable.Range(0, _quads.Length / 4).SelectMany(quad => new[] { 0, 1, 2, 0, 2, 3 }.Select(i => (ushort)(quad * 4 + i)))]);
        Point<FlatVertex>(0, 2, 0);
        Point<FlatVertex>(1, 2, 8);
        _gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, (uint)sizeof(FlatVertex), (void*)16);
        _gl.EnableVertexAttribArray(2);
        return (array, vertices);
    }

    private uint MakeBuffer<T>(BufferTargetARB target, ReadOnlySpan<T> data) where T : unmanaged
    {
        uint buffer = _gl.GenBuffer();
        _gl.BindBuffer(target, buffer);
        _gl.BufferData(target, data, BufferUsageARB.StaticDraw);
        return buffer;
    }

    private void Point<T>(uint location, int count, int offset) where T : unmanaged
    {
        _gl.VertexAttribPointer(location, count, VertexAttribPointerType.Float, false, (uint)sizeof(T), (void*)offset);
        _gl.EnableVertexAttribArray(location);
    }

    private readonly record struct SceneVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, Vector4 Bones, Vector4 Weights);

    private readonly record struct FlatVertex(Vector2 Position, Vector2 Uv, uint Color);
}
