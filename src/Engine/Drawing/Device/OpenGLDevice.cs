/*
 * Turns the engine's drawing calls into OpenGL calls and keeps a copy of the bindings and states
 * it has sent. The setters compare with that copy first, so code here that binds a texture,
 * program, target or vertex array goes through them or updates the copy itself. Creating a
 * resource leaves it bound, which the copy also records. A frame sets target, program, state,
 * textures, constants and vertex array in any order, then calls a draw method, which uses whatever
 * is current. Free puts bindings back to 0 before it deletes, because OpenGL may hand out the same
 * number again.
 */
using Silk.NET.OpenGL;

namespace Orrin.Engine.Drawing;

/// <summary>
/// The device on OpenGL 3.3. Remembers most of the states it set and leaves out calls that wouldn't change them.
/// Clockwise triangles face the viewer.
/// </summary>
internal sealed unsafe class OpenGLDevice : GraphicsDevice
{
    /// <summary>
    /// Must exceed the highest unit in TextureSlots, which is 15 for SceneColor, because unit
    /// numbers index _textures directly.
    /// </summary>
    private const int TextureUnits = 16;

    /// <summary>Parts of the names of software renderers.</summary>
    private static readonly string[] s_softwareRenderers =
        ["llvmpipe", "softpipe", "SwiftShader", "Basic Render", "GDI Generic", "Software"];

    private readonly GL _gl;
    /// <summary>
    /// The texture last bound to each unit, whether plain or array; 0 means none.
    /// </summary>
    private readonly int[] _textures = new int[TextureUnits];
    /// <summary>
    /// The renderbuffers behind each multisampled target, by framebuffer number. Callers get only
    /// the framebuffer's number, so Free finds the two buffers here.
    /// </summary>
    private readonly Dictionary<int, (uint Color, uint Depth)> _multisampledTargets = [];

    /// <summary>
    /// Numbers of the textures that have layers. OpenGL binds them to another target than plain
    /// textures, and a number alone doesn't show which kind it is.
    /// </summary>
    private readonly HashSet<int> _textureArrays = [];
    private readonly uint _emptyVertexArray;
    /// <summary>
    /// Starts as a default DrawState that was never sent, so the constructor's settings and
    /// OpenGL's own defaults have to match that value.
    /// </summary>
    private DrawState _state;
    private int _unit;
    private int _program;
    private int _vertexArray;
    /// <summary>
    /// The value last sent for VertexSlots.FirstObject. It can start at 0 because OpenGL's
    /// attributes do too.
    /// </summary>
    private int _firstObject;
    private int _target;
    /// <summary>
    /// Null while the scissor test is off.
    /// </summary>
    private PixelArea? _scissor;

    /// <param name="prefersQuality">True if nobody waits for the pictures. A software renderer then draws them in full quality.</param>
    public OpenGLDevice(GL gl, bool prefersQuality)
    {
        _gl = gl;
        // The renderer's name holds more than the searched part, such as a version, so a match
        // anywhere in it counts, in upper or lower case.
        string name = gl.GetStringS(StringName.Renderer) ?? "";
        IsSoftwareRenderer = !prefersQuality
            && Array.Exists(s_softwareRenderers, part => name.Contains(part, StringComparison.OrdinalIgnoreCase));
        // Offsets given to SetConstants must be multiples of this. A driver that asks for 256
        // allows 0, 256, 512; one that asks for 4 still gets 16.
        ConstantsAlignment = Math.Max(16, gl.GetInteger(GetPName.UniformBufferOffsetAlignment));
        _emptyVertexArray = gl.GenVertexArray();
        gl.FrontFace(FrontFaceDirection.CW);
        // Rows of pixels follow each other without padding. With OpenGL's default of 4, a one-byte
        // texture 5 pixels wide would be read as 8 bytes a row and come out slanted.
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        // The depth test stays on for good, even for DepthTest's "always" case: OpenGL writes no
        // depth while the test is disabled.
        gl.Enable(EnableCap.DepthTest);
        gl.Enable(EnableCap.CullFace);
        gl.DepthFunc(DepthFunction.Lequal);
        // Vertex arrays that don't enable the colour attribute read this constant, so meshes
        // without vertex colours count as white.
        gl.VertexAttrib4(VertexSlots.Color, 1f, 1f, 1f, 1f);
    }

    public override bool IsSoftwareRenderer { get; }

    public override int ConstantsAlignment { get; }

    public override int CreateBuffer() => (int)_gl.GenBuffer();

    /// <summary>
    /// Replaces the whole storage, so the size may differ from the last write and nothing of the
    /// old content remains. Draws already issued still see the old data.
    /// </summary>
    public override void WriteBuffer(int buffer, BufferUse use, ReadOnlySpan<byte> data)
    {
        // This binding point belongs to no vertex array, so nothing else is disturbed.
        _gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, (uint)buffer);
        _gl.BufferData(BufferTargetARB.CopyWriteBuffer, data,
            use == BufferUse.Static ? BufferUsageARB.StaticDraw : BufferUsageARB.StreamDraw);
        RecordSize(ResourceKind.Buffer, buffer, data.Length);
    }

    /// <summary>
    /// The layout and both buffers are stored in the vertex array, so a draw needs only
    /// SetVertexArray. The buffers may be refilled later with WriteBuffer, since their numbers stay
    /// the same.
    /// </summary>
    public override int CreateVertexArray(ReadOnlySpan<VertexAttribute> attributes, int stride, int vertices, int indices)
    {
        uint array = _gl.GenVertexArray();
        // Has to come before the index buffer is bound: that binding belongs to the current vertex
        // array and would otherwise change another mesh's.
        SetVertexArray((int)array);
        _gl.BindBuffer(BufferTargetARB.ArrayBuffer, (uint)vertices);
        _gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, (uint)indices);
        foreach (var attribute in attributes)
        {
            var type = attribute.Type switch
            {
                AttributeType.Float => VertexAttribPointerType.Float,
                AttributeType.Short => VertexAttribPointerType.UnsignedShort,
                _ => VertexAttribPointerType.UnsignedByte,
            };
            // Normalized bytes reach the shader as 0 to 1, so 255 becomes 1. The other integer
            // types keep their value as a float: 3 becomes 3.0.
            bool normalized = attribute.Type == AttributeType.NormalizedByte;
            // Takes the vertex buffer from the current ArrayBuffer binding. The offset is in bytes
            // from the start of a vertex, passed as a pointer because the OpenGL function is
            // declared so.
            _gl.VertexAttribPointer((uint)attribute.Location, attribute.Count, type, normalized, (uint)stride, (void*)attribute.Offset);
            _gl.EnableVertexAttribArray((uint)attribute.Location);
        }

        return (int)array;
    }

    /// <summary>
    /// Reserves storage without content; WriteTexture fills it. The height of a texture with layers
    /// is that of all layers stacked: 256 × 1024 with 4 layers gives four pictures of 256 × 256.
    /// </summary>
    public override int CreateTexture(in TextureShape shape)
    {
        uint texture = _gl.GenTexture();
        // Must precede the first binding, because TargetOf looks here and the first binding fixes
        // a texture's kind for good.
        if (shape.Layers > 0)
            _textureArrays.Add((int)texture);
        SelectTexture((int)texture);
        var target = TargetOf((int)texture);
        var (format, pixels, type) = Formats(shape.Format);
        if (shape.Layers > 0)
            _gl.TexImage3D(target, 0, format,
                (uint)shape.Width, (uint)(shape.Height / shape.Layers), (uint)shape.Layers, 0, pixels, type, null);
        else
            _gl.TexImage2D(target, 0, format, (uint)shape.Width, (uint)shape.Height, 0, pixels, type, null);
        // Counted as long, since 16384 × 16384 pixels of 8 bytes are 2^31 and would overflow an
        // int. The height already includes all layers.
        long bytes = (long)shape.Width * shape.Height * shape.Format switch { TextureFormat.Red => 1, TextureFormat.HalfRgba => 8, _ => 4 };
        // Each smaller level has a quarter of the pixels of the one before, and 1 + 1/4 + 1/16 + …
        // approaches 4/3. A 256 × 256 texture of 4 bytes a pixel counts 262144 bytes without
        // mipmaps and 349525 with them.
        RecordSize(ResourceKind.Texture, (int)texture, shape.HasMipmaps ? bytes * 4 / 3 : bytes);
        var wrap = shape.Repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge;
        var magFilter = shape.Smooth ? TextureMagFilter.Linear : TextureMagFilter.Nearest;
        var minFilter = (shape.Smooth, shape.HasMipmaps) switch
        {
            (true, true) => IsSoftwareRenderer ? TextureMinFilter.LinearMipmapNearest : TextureMinFilter.LinearMipmapLinear,
            (true, false) => TextureMinFilter.Linear,
            (false, true) => TextureMinFilter.NearestMipmapLinear,
            _ => TextureMinFilter.Nearest,
        };
        Set(TextureParameterName.TextureWrapS, (int)wrap);
        Set(TextureParameterName.TextureWrapT, (int)wrap);
        Set(TextureParameterName.TextureMagFilter, (int)magFilter);
        Set(TextureParameterName.TextureMinFilter, (int)minFilter);
        // Sampling returns the result of a comparison instead of the depth: 1 where the shader's
        // reference is less than or equal to the stored value, else 0.
        if (shape.Format == TextureFormat.ShadowDepth)
        {
            Set(TextureParameterName.TextureCompareMode, (int)TextureCompareMode.CompareRefToTexture);
            Set(TextureParameterName.TextureCompareFunc, (int)DepthFunction.Lequal);
        }

        return (int)texture;

        void Set(TextureParameterName name, int value) => _gl.TexParameter(target, name, value);
    }

    /// <summary>
    /// Textures with layers are written whole from the first layer, with the layers one after
    /// another in the data; x and y count only for plain textures. Format and layers of the shape
    /// must be those the texture was created with.
    /// </summary>
    public override void WriteTexture(int texture, in TextureShape shape, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        SelectTexture(texture);
        var (_, format, type) = Formats(shape.Format);
        if (shape.Layers > 0)
            _gl.TexSubImage3D(TextureTarget.Texture2DArray, 0, 0, 0, 0,
                (uint)width, (uint)(height / shape.Layers), (uint)shape.Layers, format, type, pixels);
        else
            _gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, (uint)width, (uint)height, format, type, pixels);
        // The upload changes only the largest level, so the smaller ones are derived again after
        // each write, even one of a small part.
        if (shape.HasMipmaps)
            _gl.GenerateMipmap(TargetOf(texture));
    }

    /// <summary>
    /// Makes a target that draws into existing textures, which it doesn't own: freeing the target
    /// leaves them alone. 0 stands for no texture. The new target stays bound.
    /// </summary>
    public override int CreateTarget(int color, int depth)
    {
        uint target = _gl.GenFramebuffer();
        SetTarget((int)target);
        if (color != 0)
            Attach(FramebufferAttachment.ColorAttachment0, color);
        else
            _gl.DrawBuffer(DrawBufferMode.None);
        if (depth != 0)
            Attach(FramebufferAttachment.DepthAttachment, depth);
        var status = _gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        return status == GLEnum.FramebufferComplete ? (int)target : throw new InvalidOperationException($"render target refused: {status}");

        void Attach(FramebufferAttachment attachment, int texture) =>
            _gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, attachment, TextureTarget.Texture2D, (uint)texture, 0);
    }

    /// <summary>
    /// Its contents live in renderbuffers, which can't be sampled as textures. Copy resolves them
    /// into an ordinary target first.
    /// </summary>
    public override int CreateMultisampledTarget(int width, int height, TextureFormat format, int samples)
    {
        uint target = _gl.GenFramebuffer();
        SetTarget((int)target);
        uint color = Attach(FramebufferAttachment.ColorAttachment0, Formats(format).Format);
        uint depth = Attach(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24);
        _multisampledTargets[(int)target] = (color, depth);
        return (int)target;

        uint Attach(FramebufferAttachment attachment, InternalFormat inner)
        {
            uint buffer = _gl.GenRenderbuffer();
            _gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
            // More samples than the driver supports would be an error, so 8 wanted with a maximum
            // of 4 gives 4. Colour and depth get the same number, as a framebuffer requires.
            uint supported = (uint)Math.Min(samples, _gl.GetInteger(GLEnum.MaxSamples));
            _gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, supported, inner, (uint)width, (uint)height);
            _gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, buffer);
            return buffer;
        }
    }

    /// <summary>
    /// Returns null if a step fails, with the compiler's or linker's text in the message. Block
    /// bindings and sampler units are set once here and stay with the program, so draws only have
    /// to bind buffers and textures to the agreed numbers.
    /// </summary>
    public override int? CreateProgram(string vertexText, string fragmentText, IReadOnlyList<string> samplers, out string message)
    {
        uint vertex = Compile(ShaderType.VertexShader, vertexText, out message);
        // Skipped after a failed vertex shader, so that its message isn't overwritten.
        uint fragment = message == "" ? Compile(ShaderType.FragmentShader, fragmentText, out message) : 0;
        if (message != "")
            return null;

        uint program = _gl.CreateProgram();
        _gl.AttachShader(program, vertex);
        _gl.AttachShader(program, fragment);
        _gl.LinkProgram(program);
        // Only marks the shaders: they live on while attached and go away with the program.
        _gl.DeleteShader(vertex);
        _gl.DeleteShader(fragment);
        if (_gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
        {
            message = _gl.GetProgramInfoLog(program);
            return null;
        }

        // The position in Names is the binding point, so its order must match the constants in
        // ConstantSlots. A block that the program doesn't use has the index uint.MaxValue and is
        // passed over.
        for (int slot = 0; slot < ConstantSlots.Names.Length; slot++)
            if (_gl.GetUniformBlockIndex(program, ConstantSlots.Names[slot]) is var index && index != uint.MaxValue)
                _gl.UniformBlockBinding(program, index, (uint)slot);
        // Uniform1 writes to the current program, so this one must be current before the samplers
        // get their units.
        SetProgram((int)program);
        // A material's samplers take units in list order from 0. They must stay below
        // TextureSlots.MaterialCount, where the scene's begin: ShadowMap gets 12, LightmapTexture
        // 13 and so on.
        for (int unit = 0; unit < samplers.Count; unit++)
            SetUnit(samplers[unit], unit);
        for (int i = 0; i < TextureSlots.SceneNames.Length; i++)
            SetUnit(TextureSlots.SceneNames[i], TextureSlots.MaterialCount + i);
        return (int)program;

        void SetUnit(string sampler, int unit)
        {
            int location = _gl.GetUniformLocation(program, sampler);
            // The location is -1 for a sampler that the program doesn't have or that the compiler
            // removed as unused.
            if (location >= 0)
                _gl.Uniform1(location, unit);
        }
    }

    public override void SetTarget(int target)
    {
        if (_target == target)
            return;
        _target = target;
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)target);
    }

    public override void SetViewport(PixelArea area) => _gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);

    /// <summary>
    /// Null turns the test off. Changing from one area to another sends only the new area, as the
    /// test is already on.
    /// </summary>
    public override void SetScissor(PixelArea? area)
    {
        if (_scissor == area)
            return;
        if (area is { } part)
        {
            if (_scissor is null)
                _gl.Enable(EnableCap.ScissorTest);
            _gl.Scissor(part.X, part.Y, (uint)part.Width, (uint)part.Height);
        }
        else
        {
            _gl.Disable(EnableCap.ScissorTest);
        }

        _scissor = area;
    }

    public override void Clear(Color? color, bool depth)
    {
        // The write masks apply to clearing too: after a draw without depth writes, the depth
        // would keep its old content. The scissor area also limits the clear.
        SetState(_state with { NoDepthWrite = false, NoColorWrite = false });
        if (color is { } fill)
            _gl.ClearColor(fill.R, fill.G, fill.B, fill.A);
        _gl.Clear((color is null ? 0 : ClearBufferMask.ColorBufferBit) | (depth ? ClearBufferMask.DepthBufferBit : 0));
    }

    public override void SetProgram(int program)
    {
        if (_program == program)
            return;
        _program = program;
        _gl.UseProgram((uint)program);
    }

    /// <summary>
    /// Compares field by field and sends just the differences. A new field of DrawState needs its
    /// own comparison here, or its changes would be remembered without reaching OpenGL.
    /// </summary>
    public override void SetState(in DrawState state)
    {
        if (state == _state)
            return;
        if (state.Blending != _state.Blending)
            SetBlending(state.Blending);
        if (state.Culling != _state.Culling)
            SetCulling(state.Culling);
        if (state.DepthTest != _state.DepthTest)
            _gl.DepthFunc(state.DepthTest switch
            {
                DepthTest.LessOrEqual => DepthFunction.Lequal,
                DepthTest.Greater => DepthFunction.Greater,
                _ => DepthFunction.Always,
            });
        if (state.NoDepthWrite != _state.NoDepthWrite)
            _gl.DepthMask(!state.NoDepthWrite);
        if (state.NoColorWrite != _state.NoColorWrite)
            _gl.ColorMask(!state.NoColorWrite, !state.NoColorWrite, !state.NoColorWrite, !state.NoColorWrite);
        if (state.DepthOffset != _state.DepthOffset)
            SetDepthOffset(state.DepthOffset);
        _state = state;
    }

    /// <summary>
    /// Each unit counts as holding one texture, although OpenGL keeps plain and array bindings
    /// apart. May change the active unit, but only if it has to bind.
    /// </summary>
    public override void SetTexture(int unit, int texture)
    {
        if (_textures[unit] == texture)
            return;
        _textures[unit] = texture;
        SelectUnit(unit);
        _gl.BindTexture(TargetOf(texture), (uint)texture);
    }

    /// <summary>
    /// The offset must be a multiple of ConstantsAlignment. Not remembered, so each call reaches
    /// OpenGL.
    /// </summary>
    public override void SetConstants(int slot, int buffer, int offset, int size) =>
        _gl.BindBufferRange(BufferTargetARB.UniformBuffer, (uint)slot, (uint)buffer, offset, (nuint)size);

    public override void SetVertexArray(int vertexArray)
    {
        if (_vertexArray == vertexArray)
            return;
        _vertexArray = vertexArray;
        _gl.BindVertexArray((uint)vertexArray);
    }

    /// <summary>
    /// Draws from the current vertex array. Indices are 16 bits wide and nothing is added to them,
    /// so one draw reaches vertices 0 to 65535.
    /// </summary>
    public override void Draw(int firstIndex, int indexCount, int firstObject, int instances)
    {
        SetFirstObject(firstObject);
        // OpenGL wants the start in bytes: index 6 begins at byte 12.
        void* start = (void*)(firstIndex * sizeof(ushort));
        if (instances == 1)
            _gl.DrawElements(PrimitiveType.Triangles, (uint)indexCount, DrawElementsType.UnsignedShort, start);
        else
            _gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)indexCount, DrawElementsType.UnsignedShort, start, (uint)instances);
    }

    /// <summary>
    /// Draws several index ranges in one call. Unlike in Draw, the starts are already byte offsets.
    /// There must be at least as many starts as counts, because OpenGL gets bare pointers and the
    /// length of counts alone.
    /// </summary>
    public override void DrawTiles(ReadOnlySpan<nint> starts, ReadOnlySpan<uint> counts, int firstObject)
    {
        SetFirstObject(firstObject);
        fixed (nint* firstStart = starts)
        fixed (uint* firstCount = counts)
            _gl.MultiDrawElements(PrimitiveType.Triangles, firstCount, DrawElementsType.UnsignedShort,
                (void**)firstStart, (uint)counts.Length);
    }

    public override void DrawFullScreen()
    {
        // The core profile refuses to draw without a vertex array, even if no attribute is read.
        // The vertex shader has to place the three corners by their vertex number.
        SetVertexArray((int)_emptyVertexArray);
        _gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>
    /// Scales if the areas differ in size. A multisampled source is resolved on the way, for which
    /// OpenGL demands equal sizes. Afterwards the destination is the current target.
    /// </summary>
    public override void Copy(int source, PixelArea from, int destination, PixelArea to, bool depth)
    {
        // The scissor test would cut the copy off in the destination.
        SetScissor(null);
        _gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, (uint)source);
        _gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, (uint)destination);
        _gl.BlitFramebuffer(
            from.X, from.Y, from.X + from.Width, from.Y + from.Height, to.X, to.Y, to.X + to.Width, to.Y + to.Height,
            depth ? ClearBufferMask.DepthBufferBit : ClearBufferMask.ColorBufferBit,
            depth ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
        _target = destination;
        // Reading and drawing must point to the same target again, since _target stands for both.
        // SetTarget won't do: it would return early, with the source still bound for reading.
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)destination);
    }

    /// <summary>
    /// Needs 4 bytes a pixel in the span, so 100 × 50 pixels take 20000. The bottom row comes
    /// first, as OpenGL counts from below. A multisampled target can't be read directly and has to
    /// go through Copy.
    /// </summary>
    public override void ReadPixels(int target, PixelArea area, Span<byte> pixels)
    {
        SetTarget(target);
        _gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
    }

    public override void Dispose()
    {
        // Deleting needs a working OpenGL, so this and the vertex array come before its disposal.
        FreeRetired();
        _gl.DeleteVertexArray(_emptyVertexArray);
        _gl.Dispose();
    }

    protected override void Free(ResourceKind kind, int id)
    {
        uint name = (uint)id;
        switch (kind)
        {
            case ResourceKind.Buffer:
                _gl.DeleteBuffer(name);
                break;
            case ResourceKind.VertexArray:
                // Otherwise a new vertex array with the same number would look bound already and
                // its setup would land nowhere. The same holds for targets and programs below.
                SetVertexArray(0);
                _gl.DeleteVertexArray(name);
                break;
            case ResourceKind.Texture:
                // The number may come back for a new texture, which must not count as bound already.
                for (int unit = 0; unit < TextureUnits; unit++)
                    if (_textures[unit] == id)
                        SetTexture(unit, 0);
                // The number may next belong to a plain texture, which TargetOf would then bind as
                // an array.
                _textureArrays.Remove(id);
                _gl.DeleteTexture(name);
                break;
            case ResourceKind.Target:
                SetTarget(0);
                _gl.DeleteFramebuffer(name);
                if (_multisampledTargets.Remove(id, out var buffers))
                {
                    _gl.DeleteRenderbuffer(buffers.Color);
                    _gl.DeleteRenderbuffer(buffers.Depth);
                }

                break;
            case ResourceKind.Program:
                SetProgram(0);
                _gl.DeleteProgram(name);
                break;
        }
    }

    /// <summary>
    /// Storage format, then the layout and type of the pixels handed over. WriteTexture must
    /// describe data in the same way as CreateTexture, so both ask here.
    /// </summary>
    private static (InternalFormat Format, PixelFormat Pixels, PixelType Type) Formats(TextureFormat format) => format switch
    {
        TextureFormat.Rgba => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
        TextureFormat.Red => (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        TextureFormat.HalfRgba => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        TextureFormat.HalfRg => (InternalFormat.RG16f, PixelFormat.RG, PixelType.HalfFloat),
        TextureFormat.Depth or TextureFormat.ShadowDepth =>
            (InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt),
        _ => throw new ArgumentOutOfRangeException(nameof(format)),
    };

    /// <summary>Binds the texture to unit 0, so that the next calls change it.</summary>
    private void SelectTexture(int texture)
    {
        // Needed although SetTexture selects the unit too: it returns early if the texture is
        // already on unit 0, and the next calls would then change the texture of whichever unit is
        // active.
        SelectUnit(0);
        SetTexture(0, texture);
    }

    private TextureTarget TargetOf(int texture) =>
        _textureArrays.Contains(texture) ? TextureTarget.Texture2DArray : TextureTarget.Texture2D;

    private void SetFirstObject(int firstObject)
    {
        // Sets one value for all vertices instead of reading a buffer, so vertex arrays must leave
        // this location disabled. Floats hold whole numbers exactly up to 16777216.
        if (_firstObject != firstObject)
            _gl.VertexAttrib1(VertexSlots.FirstObject, (float)(_firstObject = firstObject));
    }

    private void SelectUnit(int unit)
    {
        if (_unit == unit)
            return;
        _unit = unit;
        _gl.ActiveTexture(TextureUnit.Texture0 + unit);
    }

    /// <summary>
    /// An empty message means success. The shader's number is returned in either case.
    /// </summary>
    private uint Compile(ShaderType type, string text, out string message)
    {
        uint shader = _gl.CreateShader(type);
        _gl.ShaderSource(shader, text);
        _gl.CompileShader(shader);
        message = _gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0 ? "" : $"{type}: {_gl.GetShaderInfoLog(shader)}";
        return shader;
    }

    /// <summary>
    /// Opacity 0.5 drawn over 0.5 leaves 0.5 + 0.5 × (1 − 0.5) = 0.75 in the target. The default
    /// case expects colours already multiplied by their opacity.
    /// </summary>
    private void SetBlending(Blending blending)
    {
        if (blending == Blending.None)
        {
            _gl.Disable(EnableCap.Blend);
            return;
        }

        _gl.Enable(EnableCap.Blend);
        var (source, destination) = blending switch
        {
            Blending.Alpha => (BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha),
            Blending.Add => (BlendingFactor.SrcAlpha, BlendingFactor.One),
            Blending.Multiply => (BlendingFactor.DstColor, BlendingFactor.Zero),
            _ => (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha),
        };
        if (blending == Blending.OpacityOnly)
        {
            // Keeps the target's colour and replaces its opacity with the new one.
            _gl.BlendFuncSeparate(BlendingFactor.Zero, BlendingFactor.One, BlendingFactor.One, BlendingFactor.Zero);
            return;
        }

        // Opacity adds up in the target whatever happens to colour, so that a picture of a model has a clean edge.
        _gl.BlendFuncSeparate(source, destination, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
    }

    private void SetCulling(Culling culling)
    {
        if (culling == Culling.None)
        {
            _gl.Disable(EnableCap.CullFace);
            return;
        }

        _gl.Enable(EnableCap.CullFace);
        // Back faces are the counterclockwise triangles, because the constructor made clockwise
        // ones the front.
        _gl.CullFace(culling == Culling.Back ? TriangleFace.Back : TriangleFace.Front);
    }

    private void SetDepthOffset(float offset)
    {
        if (offset == 0)
        {
            _gl.Disable(EnableCap.PolygonOffsetFill);
            return;
        }

        _gl.Enable(EnableCap.PolygonOffsetFill);
        // The first value grows with the slope of the triangle, the second is a constant step.
        // Positive offsets push the surface away from the viewer, negative ones pull it nearer.
        _gl.PolygonOffset(offset, offset);
    }
}
