/*
 * Gives DrawingBenchmark a baseline for the engine's times by issuing the draw calls itself. The
 * constructor compiles the programs and fills the vertex arrays and textures; after that,
 * DrawFrame uploads just the frame constants, the bone rows and the widget quads. Show selects the
 * parts that DrawFrame draws, and CallCount then tells how many draw calls they took. The methods
 * work together through OpenGL's current state: helpers leave what they create bound, and the draw
 * methods rely on the texture that is bound and on the depth and blending state that DrawFrame
 * sets first.
 */
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Silk.NET.OpenGL;

namespace Orrin.Engine.Benchmarks;

/// <summary>
/// The reference scene, drawn with few plain OpenGL calls: static data is uploaded once, and no object is looked up, culled or sorted.
/// </summary>
internal sealed unsafe class BareSide : IBenchmarkSide
{
    /// <summary>
    /// Compiled twice, with and without SKINNED. A transform arrives as three rows that are dotted
    /// with the position, either from the attributes rowX to rowZ or blended from Bones. Each bone
    /// takes three of the 192 rows, so a skeleton can have at most 64 bones. The attribute
    /// locations must match MakeMesh and AddInstances, and the Frame block must match the bytes
    /// from WriteFrame.
    /// </summary>
    private const string SceneShader = """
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

    /// <summary>
    /// Positions are in pixels from the screen's centre. Screen.xy holds 2 / width and 2 / height,
    /// so on a screen 800 pixels wide, x = 400 becomes 1, the right edge.
    /// </summary>
    private const string WidgetShader = """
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

    private const int QuadsPerWindow = ReferenceScene.IconsPerWindow + ReferenceScene.GlyphsPerWindow;
    /// <summary>
    /// Three rows of four floats for each bone: 3 * 16 = 48 bytes.
    /// </summary>
    private const int SkeletonBytes = ReferenceScene.BonesPerCharacter * 48;

    private readonly GL _gl;
    private readonly ReferenceScene _scene;
    private readonly HashSet<ScenePart> _shown = [.. Enum.GetValues<ScenePart>()];
    /// <summary>
    /// The frame constants use uniform slot 0 and the bone constants slot 1.
    /// </summary>
    private readonly uint _staticProgram, _skinnedProgram, _widgetProgram, _frameConstants, _boneConstants, _texture, _groundMesh,
        _bodyMesh, _widgetMesh, _widgetVertices;
    private readonly uint[] _unitMeshes = new uint[ReferenceScene.UnitKinds];
    private readonly uint _groundTexture;
    /// <summary>
    /// Rows of all characters, one after another, so that a single upload serves them all and each
    /// draw call binds its own range.
    /// </summary>
    private readonly Vector4[] _boneRows = new Vector4[ReferenceScene.Characters * ReferenceScene.BonesPerCharacter * 3];
    /// <summary>
    /// Four corners for each quad, window after window. The index buffer from MakeCanvas relies on
    /// this order, and its 16-bit indices limit the array to 65536 corners.
    /// </summary>
    private readonly FlatVertex[] _quads = new FlatVertex[ReferenceScene.Windows * QuadsPerWindow * 4];

    public BareSide(GL gl, ReferenceScene scene)
    {
        (_gl, _scene) = (gl, scene);
        (_staticProgram, _skinnedProgram, _widgetProgram) = (MakeProgram(SceneShader, ""), MakeProgram(SceneShader, "#define SKINNED\n"),
            MakeProgram(WidgetShader, ""));
        // This must come before the shared texture: MakeTexture leaves its texture bound, and
        // units, characters and widgets draw with whatever is bound.
        _groundTexture = MakeTexture(ReferenceScene.Tiles);
        (_frameConstants, _boneConstants, _texture) = (gl.GenBuffer(), gl.GenBuffer(), MakeTexture());

        // Merges the regions into one mesh for a single draw call. Corners are shifted by the
        // vertices of the regions before: with 100 vertices in each, corner 5 of region 2 becomes
        // 205. This needs the same number of vertices in every region.
        _groundMesh = MakeMesh(
            [.. scene.Regions.SelectMany(Vertices)],
            [.. scene.Regions.SelectMany((region, number) => region.SubMeshes
                .SelectMany(tile => tile)
                .Select(corner => number * region.Positions.Length + corner))]);
        for (int kind = 0; kind < _unitMeshes.Length; kind++)
        {
            // Units are dealt out to the kinds in turn, so unit 5 of 4 kinds is of kind 1. The
            // instances must be added while this mesh's vertex array is still bound.
            _unitMeshes[kind] = MakeMesh(Vertices(scene.KindMeshes[kind]), scene.KindMeshes[kind].Triangles);
            AddInstances([.. scene.UnitTransforms.Where((_, unit) => unit % ReferenceScene.UnitKinds == kind)]);
        }

        _bodyMesh = MakeMesh(Vertices(scene.Body), scene.Body.Triangles);
        (_widgetMesh, _widgetVertices) = MakeCanvas();
        // Clockwise triangles face the viewer, which also holds for the widget quads; corners in
        // the opposite order would be culled.
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Enable(EnableCap.CullFace);
    }

    /// <summary>
    /// Draw calls of the latest frame; state changes and uploads don't count.
    /// </summary>
    public int CallCount { get; private set; }

    public void Show(ScenePart part, bool shown) => _ = shown ? _shown.Add(part) : _shown.Remove(part);

    /// <summary>
    /// Sets the state anew, since DrawWidgets leaves the depth test off and blending on. The depth
    /// mask must be on before the clear, which would otherwise leave the depth buffer as it was.
    /// Widgets come last because they cover the scene without a depth test.
    /// </summary>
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
        // Turns seconds into a frame number at 60 frames per second, so 0.5 gives 30.
        if (_shown.Contains(ScenePart.Widgets))
            DrawWidgets((int)(time * 60));
    }

    /// <summary>
    /// The GL object from the constructor belongs to this side, so its caller must not use it after
    /// this.
    /// </summary>
    public void Dispose() => _gl.Dispose();

    /// <summary>
    /// Needs normals and texture coordinates. Skinned vertices take two bones from the mesh, but
    /// always with the weights 0.7 and 0.3, which add up to 1. Meshes without bones get bone 0,
    /// which the static program doesn't read.
    /// </summary>
    private static SceneVertex[] Vertices(Mesh mesh) =>
    [
        .. mesh.Positions.Select((position, i) => new SceneVertex(position, mesh.Normals![i], mesh.Uv![i], mesh.BoneWeights is { } weights
            ? new(weights[i].Bone0, weights[i].Bone1, 0, 0) : default, new(0.7f, 0.3f, 0, 0))),
    ];

    private void WriteFrame()
    {
        // The camera looks from Eye at the origin. Eye must be neither the origin nor straight
        // above or below it, or a vector of length zero would be normalised.
        var forward = Vector3.Normalize(-BenchmarkView.Eye);
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, forward));
        var up = Vector3.Cross(forward, right);
        var view = new Matrix4x4(
            right.X, up.X, forward.X, 0, right.Y, up.Y, forward.Y, 0, right.Z, up.Z, forward.Z, 0,
            -Vector3.Dot(right, BenchmarkView.Eye), -Vector3.Dot(up, BenchmarkView.Eye), -Vector3.Dot(forward, BenchmarkView.Eye), 1);
        var projection = view * Projections.Perspective(BenchmarkView.FieldOfView, (float)Screen.Width / Screen.Height, 0.3f, 1000);
        // 64 bytes for the matrix and 16 for the sun, as std140 lays them out. The matrix needs no
        // transposing: its rows are read as GLSL columns, which suits the shader's matrix *
        // vector.
        Span<byte> block = stackalloc byte[80];
        MemoryMarshal.Write(block, in projection);
        MemoryMarshal.Write(block[64..], new Vector4(0.4f, 0.8f, -0.4f, 0));
        _gl.BindBuffer(BufferTargetARB.UniformBuffer, _frameConstants);
        _gl.BufferData<byte>(BufferTargetARB.UniformBuffer, block, BufferUsageARB.StreamDraw);
        _gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, _frameConstants);
    }

    private void DrawGround()
    {
        _gl.UseProgram(_staticProgram);
        _gl.BindVertexArray(_groundMesh);
        // The ground's vertex array has no arrays for locations 3 to 5, so these constants apply
        // to all its vertices. They are the rows of an identity transform.
        _gl.VertexAttrib4(3, 1f, 0f, 0f, 0f);
        _gl.VertexAttrib4(4, 0f, 1f, 0f, 0f);
        _gl.VertexAttrib4(5, 0f, 0f, 1f, 0f);
        _gl.BindTexture(TextureTarget.Texture2D, _groundTexture);
        _gl.DrawElements(PrimitiveType.Triangles, (uint)(ReferenceScene.Tiles * _scene.Regions[0].Triangles.Length),
            DrawElementsType.UnsignedShort, null);
        CallCount++;
        // Restores the shared texture for the parts drawn after the ground, which don't bind one.
        _gl.BindTexture(TextureTarget.Texture2D, _texture);
    }

    private void DrawUnits()
    {
        _gl.UseProgram(_staticProgram);
        for (int kind = 0; kind < _unitMeshes.Length; kind++)
        {
            // Rounds up, to match how the constructor dealt out the units. With 10 units of 4
            // kinds, kind 1 has (10 - 1 + 3) / 4 = 3, namely 1, 5 and 9, and kind 2 has 11 / 4 =
            // 2.
            int count = (ReferenceScene.Units - kind + ReferenceScene.UnitKinds - 1) / ReferenceScene.UnitKinds;
            _gl.BindVertexArray(_unitMeshes[kind]);
            _gl.DrawElementsInstanced(
                PrimitiveType.Triangles, (uint)_scene.KindMeshes[kind].Triangles.Length, DrawElementsType.UnsignedShort, null, (uint)count);
            CallCount++;
        }
    }

    private void DrawCharacters(float time)
    {
        Animate(time);
        _gl.BindBuffer(BufferTargetARB.UniformBuffer, _boneConstants);
        _gl.BufferData<Vector4>(BufferTargetARB.UniformBuffer, _boneRows, BufferUsageARB.StreamDraw);
        _gl.UseProgram(_skinnedProgram);
        _gl.BindVertexArray(_bodyMesh);
        for (int character = 0; character < ReferenceScene.Characters; character++)
        {
            // Shows the shader just this character's rows. OpenGL requires the offset to be a
            // multiple of the driver's uniform buffer alignment, which a different bone count may
            // break.
            _gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, _boneConstants, character * SkeletonBytes, SkeletonBytes);
            _gl.DrawElements(PrimitiveType.Triangles, (uint)_scene.Body.Triangles.Length, DrawElementsType.UnsignedShort, null);
            CallCount++;
        }
    }

    /// <summary>
    /// Fills _boneRows in the order in which DrawCharacters binds its ranges.
    /// </summary>
    private void Animate(float time)
    {
        int row = 0;
        for (int character = 0; character < ReferenceScene.Characters; character++)
        {
            var transform = Matrix4x4.CreateTranslation(_scene.CharacterPositions[character]);
            for (int bone = 0; bone < ReferenceScene.BonesPerCharacter; bone++)
            {
                var local = Matrix4x4.CreateFromQuaternion(ReferenceScene.BoneRotation(character, bone, time));
                // Each bone is the child of the one before, one step along its parent's y axis.
                // Without rotations, bone 3 is 3 steps above the character's position.
                local.M42 = bone == 0 ? 0 : BenchmarkView.BoneStep;
                transform = local * transform;
                // The bind pose takes a vertex into the bone's space, and the transform takes it
                // from there into the world.
                var matrix = _scene.Body.BindPoses![bone] * transform;
                // Writes the matrix's columns, because the shader takes dot products with them.
                // The fourth column is always 0, 0, 0, 1 and is left out.
                _boneRows[row++] = new(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
                _boneRows[row++] = new(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
                _boneRows[row++] = new(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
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
                // Glyphs reuse the places of the icons: with 20 icons, quad 23 is at place 3.
                var quad = BenchmarkView.Quad(area, i % ReferenceScene.IconsPerWindow, frame);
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
        _gl.BindBuffer(BufferTargetARB.ArrayBuffer, _widgetVertices);
        _gl.BufferData<FlatVertex>(BufferTargetARB.ArrayBuffer, _quads, BufferUsageARB.StreamDraw);
        _gl.UseProgram(_widgetProgram);
        _gl.BindVertexArray(_widgetMesh);
        for (int window = 0; window < ReferenceScene.Windows; window++)
        {
            var area = BenchmarkView.Window(window);
            // Areas are relative to the screen's centre, but the scissor counts from the lower
            // left corner: on a screen 800 pixels wide, x = -100 becomes 300.
            _gl.Scissor((int)area.X + Screen.Width / 2, (int)area.Y + Screen.Height / 2, (uint)area.Width, (uint)area.Height);
            // The last argument is a byte offset into the bound index buffer. With 10 quads in a
            // window, window 2 starts at 2 * 10 * 6 * 2 = 240.
            _gl.DrawElements(
                PrimitiveType.Triangles, QuadsPerWindow * 6, DrawElementsType.UnsignedShort,
                (void*)(window * QuadsPerWindow * 6 * sizeof(ushort)));
            CallCount++;
        }

        // The scissor also limits clears, so leaving it on would restrict the next frame's clear
        // to the last window.
        _gl.Disable(EnableCap.ScissorTest);
    }

    private uint MakeProgram(string source, string defines)
    {
        uint program = _gl.CreateProgram();
        foreach (var (type, define) in new[] { (ShaderType.VertexShader, "#define VERTEX\n"), (ShaderType.FragmentShader, "") })
        {
            uint shader = _gl.CreateShader(type);
            // The version line must stay first, so the defines go in after it.
            _gl.ShaderSource(shader, source.Insert(source.IndexOf('\n') + 1, define + defines));
            _gl.CompileShader(shader);
            _gl.AttachShader(program, shader);
        }

        _gl.LinkProgram(program);
        // A shader that didn't compile also makes linking fail, so this one check covers both.
        if (_gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException(_gl.GetProgramInfoLog(program));
        _gl.UseProgram(program);
        // Uniform4 writes to the program in use, and ignores the location -1 of programs without
        // Screen. The scale is set only here, from the screen size at construction.
        _gl.Uniform4(_gl.GetUniformLocation(program, "Screen"), 2f / Screen.Width, 2f / Screen.Height, 0, 0);
        uint bones = _gl.GetUniformBlockIndex(program, "Bones");
        // The maximum value means that the program has no such block. Frame needs no binding,
        // since blocks use slot 0 by default.
        if (bones != uint.MaxValue)
            _gl.UniformBlockBinding(program, bones, 1);
        return program;
    }

    private uint MakeTexture(uint tiles = 1)
    {
        uint texture = _gl.GenTexture();
        _gl.BindTexture(TextureTarget.Texture2D, texture);
        _gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, 64, 64 * tiles, 0,
            PixelFormat.Rgba, PixelType.UnsignedByte, null);
        // The default filter expects mipmaps, without which the texture would be incomplete.
        _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        return texture;
    }

    private uint MakeMesh(SceneVertex[] vertices, int[] triangles)
    {
        uint array = _gl.GenVertexArray();
        // Bound first, because the vertex array records the index buffer and the attributes that
        // are set from here on. It stays bound for AddInstances.
        _gl.BindVertexArray(array);
        MakeBuffer<SceneVertex>(BufferTargetARB.ArrayBuffer, vertices);
        // Indices above 65535 would wrap around, so a mesh can have at most 65536 vertices.
        MakeBuffer<ushort>(BufferTargetARB.ElementArrayBuffer, [.. triangles.Select(index => (ushort)index)]);
        // The offsets follow the fields of SceneVertex: 12 + 12 + 8 + 16 + 16 bytes. A change
        // there must be repeated here.
        SetAttribute<SceneVertex>(0, 3, 0);
        SetAttribute<SceneVertex>(1, 3, 12);
        SetAttribute<SceneVertex>(2, 2, 24);
        SetAttribute<SceneVertex>(6, 4, 32);
        SetAttribute<SceneVertex>(7, 4, 48);
        return array;
    }

    /// <summary>Adds a transform for each instance of the mesh that was created last.</summary>
    private void AddInstances(Matrix4x4[] transforms)
    {
        // Transposed so that each row the shader needs is contiguous; the fourth is uploaded but
        // not read.
        MakeBuffer<Matrix4x4>(BufferTargetARB.ArrayBuffer, [.. transforms.Select(Matrix4x4.Transpose)]);
        for (uint row = 0; row < 3; row++)
        {
            SetAttribute<Matrix4x4>(3 + row, 4, (int)row * 16);
            // Moves on to the next transform once per instance instead of once per vertex.
            _gl.VertexAttribDivisor(3 + row, 1);
        }
    }

    private (uint Array, uint Vertices) MakeCanvas()
    {
        uint array = _gl.GenVertexArray();
        _gl.BindVertexArray(array);
        // The corners are still empty here. DrawWidgets refills this same buffer, so the
        // attributes set below remain valid.
        uint vertices = MakeBuffer<FlatVertex>(BufferTargetARB.ArrayBuffer, _quads);
        MakeBuffer<ushort>(
            BufferTargetARB.ElementArrayBuffer,
            [.. Enumerable.Range(0, _quads.Length / 4).SelectMany(quad => new[] { 0, 1, 2, 0, 2, 3 }.Select(i => (ushort)(quad * 4 + i)))]);
        SetAttribute<FlatVertex>(0, 2, 0);
        SetAttribute<FlatVertex>(1, 2, 8);
        // Four bytes that are scaled to 0 to 1, so uint.MaxValue is opaque white.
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

    /// <summary>
    /// Reads from the array buffer bound at this moment, so it must follow the matching MakeBuffer
    /// call. T sets the distance between vertices.
    /// </summary>
    private void SetAttribute<T>(uint location, int count, int offset) where T : unmanaged
    {
        _gl.VertexAttribPointer(location, count, VertexAttribPointerType.Float, false, (uint)sizeof(T), (void*)offset);
        _gl.EnableVertexAttribArray(location);
    }

    private readonly record struct SceneVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, Vector4 Bones, Vector4 Weights);

    private readonly record struct FlatVertex(Vector2 Position, Vector2 Uv, uint Color);
}
