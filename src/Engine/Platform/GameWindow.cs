using System.Diagnostics;
using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using System.Threading;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Orrin.Engine.Platform;

/// <summary>There is no display, or no graphics driver that draws as the game needs. The message is for the player.</summary>
public sealed class WindowException(string message) : Exception(message);

public sealed record WindowOptions(string Title)
{
    public int Width { get; init; } = 1280;

    public int Height { get; init; } = 720;

    /// <summary>Draws without a display.</summary>
    public bool IsOffscreen { get; init; }

    /// <summary>Offscreen, it draws with the quality that players get on this machine, to measure its speed.</summary>
    public bool PrefersSpeed { get; init; }

    /// <summary>The driver accepts all calls and draws nothing, to measure the rest. Only Mesa's drivers can do that.</summary>
    public bool SkipsDrawing { get; init; }
}

/// <summary>The window of the game: its picture, its events, its clipboard. One at a time, on the main thread.</summary>
public sealed unsafe class GameWindow : IInputDevice, IDisposable
{
    /// <summary>A minimised window doesn't wait for the display. Without this limit, it would keep a core busy.</summary>
    private const int MinimizedFrameRate = 20;

    /// <summary>
    /// The share of the display that the window may fill at first. The rest is for the title bar, and for panels that some systems don't
    /// report.
    /// </summary>
    private const float MaxDisplayShare = 0.9f;

    /// <summary>
    /// The characters on an English keyboard, by scancode from <see cref="FirstScancode"/> on. Keys without a character are blanks.
    /// </summary>
    private const string KeysByScancode = "abcdefghijklmnopqrstuvwxyz1234567890     -=[]\\\\;'`,./";

    private const int FirstScancode = (int)SDL_Scancode.SDL_SCANCODE_A;

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _context;
    private readonly bool _hasDisplay;
    private readonly Stopwatch _frameTimer = Stopwatch.StartNew();
    private readonly SDL_Cursor* _arrow;
    private readonly SDL_Cursor* _textCursor;

    private int _swapInterval = -1;
    private bool _isTypingSecret;

    /// <summary>The position of the mouse before it was captured.</summary>
    private Vector2 _capturedMouse;

    public GameWindow(WindowOptions options)
    {
        // The system shows the candidates. The text being composed comes to us and is shown in the field.
        SDL_SetHint("SDL_IME_IMPLEMENTED_UI", "composition");
        SDL_SetHint("SDL_TOUCH_MOUSE_EVENTS", "0");
        SDL_SetHint("SDL_PEN_TOUCH_EVENTS", "0"); // A pen is a mouse. As a finger besides, each of its taps would count twice.
        if (options.IsOffscreen)
            SDL_SetHint("SDL_VIDEO_DRIVER", "offscreen");
        else if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") == null)
            SDL_SetHint("SDL_VIDEO_DRIVER", "x11"); // Wayland can't work without it, and complains aloud.
        // Changing the environment can crash a thread that reads it meanwhile, so it is only done if necessary.
        if (options.SkipsDrawing || SDL_getenv_unsafe("GALLIUM_NOOP") != null)
            SDL_setenv_unsafe("GALLIUM_NOOP", options.SkipsDrawing ? "true" : "false", 1);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new WindowException($"there is no display to draw on ({SDL_GetError()})");

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        var flags =
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        _window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        _context = _window == null ? null : SDL_GL_CreateContext(_window);
        _hasDisplay = !options.IsOffscreen;
        if (_context == null)
            throw new WindowException($"the graphics driver can't do OpenGL 3.3 ({SDL_GetError()})");

        if (OperatingSystem.IsLinux())
            ShowIcon();
        if (SDL_GetCurrentVideoDriver() == "x11")
            SetIOErrorHandler(&OnLostDisplay);
        OpenGL = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        Device = new OpenGLDevice(OpenGL, options is { IsOffscreen: true, PrefersSpeed: false });
        Screen.IsSoftwareRendered = Device.IsSoftwareRenderer;
        _arrow = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT);
        _textCursor = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT);
        FitDisplay(options);
        MeasureScreen();
    }

    /// <summary>The input since the queue was last read, oldest first.</summary>
    public Queue<InputEvent> Events { get; } = new();

    /// <summary>
    /// Called when the X server is lost, such as at a logout. The X library ends the program as soon as this action returns.
    /// </summary>
    public static Action? LostDisplay { get; set; }

    /// <summary>Whether the program should end, because the window was closed or the system asks for it.</summary>
    public bool IsClosing { get; private set; }

    public bool IsMinimized => (SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0;

    public string Title
    {
        set => SDL_SetWindowTitle(_window, value);
    }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Shows the mouse as a text cursor.</summary>
    public bool IsOverText
    {
        get;
        set
        {
            if (field != value)
                SDL_SetCursor(value ? _textCursor : _arrow);
            field = value;
        }
    }

    /// <inheritdoc/>
    public bool CapturesMouse
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            float x, y;
            if (value)
            {
                SDL_GetMouseState(&x, &y);
                _capturedMouse = new(x, y);
            }
            SDL_SetWindowRelativeMouseMode(_window, value);
            if (!value)
                SDL_WarpMouseInWindow(_window, _capturedMouse.X, _capturedMouse.Y);
        }
    }

    internal GraphicsDevice Device { get; }

    internal GL OpenGL { get; }

    /// <inheritdoc/>
    public string? LabelOf(Key key)
    {
        int index = (int)key is > ' ' and < 127 ? KeysByScancode.IndexOf((char)key, StringComparison.Ordinal) : -1;
        return index >= 0 && CharacterAt((SDL_Scancode)(FirstScancode + index), SDL_Keymod.SDL_KMOD_NONE, true) is { } character
            ? character.ToUpperInvariant()
            : null;
    }

    /// <summary>Reads the system's events into <see cref="Events"/>.</summary>
    public void ReadEvents()
    {
        SDL_Event data;
        while (SDL_PollEvent(&data))
        {
            switch (data.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT:
                case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    IsClosing = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                    MeasureScreen();
                    break;
                default:
                    if (Translate(data) is { } input)
                        Events.Enqueue(input);
                    if (_isTypingSecret && data.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && CharacterOf(data.key) is { } typed)
                        Events.Enqueue(new(InputKind.Text) { Text = typed });
                    break;
            }
        }

        // Only while the game has the focus: in the background it must not keep the screen from being locked.
        if (SDL_GetKeyboardFocus() != null)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    /// <summary>The input method is only active while a text field has the focus; it would swallow hot keys otherwise.</summary>
    public void StartTextInput(Rect caret, bool isSecret)
    {
        _isTypingSecret = isSecret;
        if (isSecret)
            return;
        float density = PixelDensity;
        var area = new SDL_Rect
        {
            x = (int)(caret.X / density),
            y = (int)((Screen.Height - caret.Top) / density),
            w = (int)(caret.Width / density),
            h = (int)(caret.Height / density),
        };
        SDL_SetTextInputArea(_window, &area, 0);
        if (!SDL_TextInputActive(_window))
            SDL_StartTextInput(_window);
    }

    public void StopTextInput()
    {
        _isTypingSecret = false;
        SDL_ClearComposition(_window);
        SDL_StopTextInput(_window);
    }

    /// <summary>Shows a message box of the system and waits for the player: for errors that end the program.</summary>
    public static void Alert(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);

    /// <summary>Shows the finished picture and waits until the next one may begin.</summary>
    public void Present()
    {
        bool isHurried = Screen.IsHurried;
        Screen.IsHurried = false;
        int interval = _hasDisplay && !isHurried ? 1 : 0;
        if (interval != _swapInterval)
            SDL_GL_SetSwapInterval(_swapInterval = interval);
        SDL_GL_SwapWindow(_window);
        int rate = IsMinimized ? MinimizedFrameRate : Screen.TargetFrameRate;
        if (rate > 0 && !isHurried)
        {
            var rest = TimeSpan.FromSeconds(1.0 / rate) - _frameTimer.Elapsed;
            if (rest > TimeSpan.Zero)
                Thread.Sleep(rest);
        }

        _frameTimer.Restart();
    }

    public void Dispose()
    {
        Device.Dispose();
        SDL_GL_DestroyContext(_context);
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    /// <summary>Only for Linux: other systems take the icon from the program file.</summary>
    private void ShowIcon()
    {
        var icon = SDL_LoadPNG(Path.Combine(Folders.Packaged, "Orrin.png"));
        SDL_SetWindowIcon(_window, icon);
        SDL_DestroySurface(icon);
    }

    private float PixelDensity => Math.Max(0.1f, SDL_GetWindowPixelDensity(_window));

    /// <summary>Enlarges the window on a display with high resolution, as far as there is room, and shrinks it on a small one.</summary>
    private void FitDisplay(WindowOptions options)
    {
        SDL_Rect usable;
        var display = SDL_GetDisplayForWindow(_window);
        if (options.IsOffscreen || !SDL_GetDisplayUsableBounds(display, &usable))
            return;
        float fitting = Math.Min((float)usable.w / options.Width, (float)usable.h / options.Height) * MaxDisplayShare;
        float scale = Math.Min(Math.Max(1, SDL_GetDisplayContentScale(display)), fitting);
        if (scale == 1)
            return;
        int width = (int)(options.Width * scale), height = (int)(options.Height * scale);
        SDL_SetWindowSize(_window, width, height);
        SDL_SetWindowPosition(_window, usable.x + (usable.w - width) / 2, usable.y + (usable.h - height) / 2);
    }

    [UnmanagedCallersOnly]
    private static int OnLostDisplay(nint display)
    {
        LostDisplay?.Invoke();
        return 0;
    }

    [DllImport("libX11.so.6", EntryPoint = "XSetIOErrorHandler")]
    private static extern nint SetIOErrorHandler(delegate* unmanaged<nint, int> handler);

    private void MeasureScreen()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        Screen.Resize(width, height, Math.Max(1, SDL_GetWindowDisplayScale(_window)));
    }

    private InputEvent? Translate(in SDL_Event data) => data.Type switch
    {
        SDL_EventType.SDL_EVENT_KEY_DOWN => Key(InputKind.KeyDown, data.key),
        SDL_EventType.SDL_EVENT_KEY_UP => Key(InputKind.KeyUp, data.key),
        SDL_EventType.SDL_EVENT_TEXT_INPUT => new(InputKind.Text) { Text = data.text.GetText() },
        SDL_EventType.SDL_EVENT_TEXT_EDITING => new(InputKind.Composition) { Text = data.edit.GetText(), Cursor = data.edit.start },
        SDL_EventType.SDL_EVENT_MOUSE_MOTION => new(InputKind.MouseMove)
        {
            Position = MouseAt(data.motion.x, data.motion.y),
            Delta = new Vector2(data.motion.xrel, -data.motion.yrel) * PixelDensity,
        },
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN => Button(InputKind.ButtonDown, data.button),
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP => Button(InputKind.ButtonUp, data.button),
        SDL_EventType.SDL_EVENT_MOUSE_WHEEL => new(InputKind.Wheel)
        {
            Position = MouseAt(data.wheel.mouse_x, data.wheel.mouse_y),
            Delta = new(data.wheel.x, data.wheel.y),
        },
        SDL_EventType.SDL_EVENT_FINGER_DOWN => Touch(InputKind.TouchDown, data.tfinger),
        SDL_EventType.SDL_EVENT_FINGER_MOTION => Touch(InputKind.TouchMove, data.tfinger),
        SDL_EventType.SDL_EVENT_FINGER_UP => Touch(InputKind.TouchUp, data.tfinger),
        SDL_EventType.SDL_EVENT_FINGER_CANCELED => Touch(InputKind.TouchCancel, data.tfinger),
        SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED => new(InputKind.FocusGained),
        SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST => new(InputKind.FocusLost),
        SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED => new(InputKind.Minimized),
        SDL_EventType.SDL_EVENT_WINDOW_RESTORED => new(InputKind.Restored),
        SDL_EventType.SDL_EVENT_KEYMAP_CHANGED => new(InputKind.KeyboardLayoutChanged),
        _ => null,
    };

    private static InputEvent Key(InputKind kind, in SDL_KeyboardEvent data) => new(kind)
    {
        Key = KeyAt(data.scancode) ?? (Key)data.key,
        Letter = (Key)data.key,
        IsRepeat = data.repeat,
        Modifiers = Modifier(data.mod, SDL_Keymod.SDL_KMOD_SHIFT, KeyModifiers.Shift) | Modifier(data.mod,
            SDL_Keymod.SDL_KMOD_CTRL, KeyModifiers.Control)
            | Modifier(data.mod, SDL_Keymod.SDL_KMOD_ALT, KeyModifiers.Alt) | Modifier(data.mod,
                SDL_Keymod.SDL_KMOD_GUI, KeyModifiers.Command),
    };

    /// <summary>The key by its place in <see cref="KeysByScancode"/>; null if it has no character there.</summary>
    private static Key? KeyAt(SDL_Scancode scancode)
    {
        int number = (int)scancode - FirstScancode;
        return number >= 0 && number < KeysByScancode.Length && KeysByScancode[number] != ' ' ? (Key)KeysByScancode[number] : null;
    }

    /// <summary>The character that a key writes in the keyboard's layout; null for keys that write nothing, and for shortcuts.</summary>
    private static string? CharacterOf(in SDL_KeyboardEvent key)
    {
        const SDL_Keymod shortCut = SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI | SDL_Keymod.SDL_KMOD_LALT;
        bool isAltGr = (key.mod & (SDL_Keymod.SDL_KMOD_RALT | SDL_Keymod.SDL_KMOD_MODE)) != 0;
        if ((key.mod & shortCut) != 0 && !isAltGr)
            return null;
        if (SDL_GetScancodeName(key.scancode) is ['K', .., 'd', ' ', var onKeypad])
            return (key.mod & SDL_Keymod.SDL_KMOD_NUM) != 0 || OperatingSystem.IsMacOS() ? onKeypad.ToString() : null;
        var modifiers = isAltGr ? key.mod & ~(shortCut | SDL_Keymod.SDL_KMOD_RALT) | SDL_Keymod.SDL_KMOD_MODE : key.mod;
        return CharacterAt(key.scancode, modifiers, false);
    }

    private static string? CharacterAt(SDL_Scancode scancode, SDL_Keymod modifiers, bool isForKeys) =>
        Rune.TryCreate((uint)SDL_GetKeyFromScancode(scancode, modifiers, isForKeys), out var character) && !Rune.IsControl(character)
            ? character.ToString()
            : null;

    private static KeyModifiers Modifier(SDL_Keymod pressed, SDL_Keymod any, KeyModifiers meaning) =>
        (pressed & any) != 0 ? meaning : KeyModifiers.None;

    private InputEvent Button(InputKind kind, in SDL_MouseButtonEvent data) => new(kind)
    {
        Position = MouseAt(data.x, data.y),
        Clicks = data.clicks,
        Button = data.button switch { 1 => 0, 3 => 1, _ => data.button == 2 ? 2 : data.button - 1 },
    };

    private static InputEvent Touch(InputKind kind, in SDL_TouchFingerEvent data) => new(kind)
    {
        Finger = (long)data.fingerID,
        Position = new(data.x * Screen.Width, (1 - data.y) * Screen.Height),
        Delta = new(data.dx * Screen.Width, -data.dy * Screen.Height),
    };

    private Vector2 MouseAt(float x, float y) => CapturesMouse ? ToPixels(_capturedMouse.X, _capturedMouse.Y) : ToPixels(x, y);

    private Vector2 ToPixels(float x, float y) => new(x * PixelDensity, Screen.Height - y * PixelDensity);
}
