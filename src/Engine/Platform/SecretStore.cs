using System.Diagnostics;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;

namespace Orrin.Engine.Platform;

/// <summary>
/// Keeps passwords where the system protects them: Windows encrypts them for the user, macOS keeps them in the keychain, Linux in the
/// desktop's keyring. Elsewhere nothing is stored, and reading returns null.
/// </summary>
public static partial class SecretStore
{
    private const string Program = "Orrin";
    private const string Keyring = "secret-tool";
    private const string Keychain = "/usr/bin/security";

    /// <summary>The time that the player has to unlock the keyring.</summary>
    private static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(10);

    /// <summary>False if it couldn't be stored.</summary>
    public static bool Save(string key, string secret)
    {
        if (OperatingSystem.IsWindows())
            return SaveOnWindows(key, secret);

        // The underscore keeps an empty secret from being a missing argument.
        if (OperatingSystem.IsMacOS())
            return Run(Keychain, $"add-generic-password -U -s {Program} -a {Encode(key)} -w _{Encode(secret)}\n", "-i") != null;
        return OperatingSystem.IsLinux() && Run(Keyring, secret, ["store", $"--label={Program}", .. Attributes(key)]) != null;
    }

    public static string? Read(string key)
    {
        if (OperatingSystem.IsWindows())
            return ReadOnWindows(key);
        if (OperatingSystem.IsMacOS())
            return Run(Keychain, null, "find-generic-password", "-s", Program, "-a", Encode(key), "-w") is ['_', .. var stored]
                ? Decode(stored.Trim())
                : null;
        return OperatingSystem.IsLinux() && Run(Keyring, null, ["lookup", .. Attributes(key)]) is { Length: > 0 } secret ? secret : null;
    }

    public static void Delete(string key)
    {
        if (OperatingSystem.IsWindows())
            File.Delete(FileOf(key));
        else if (OperatingSystem.IsMacOS())
            Run(Keychain, null, "delete-generic-password", "-s", Program, "-a", Encode(key));
        else if (OperatingSystem.IsLinux())
            Run(Keyring, null, ["clear", .. Attributes(key)]);
    }

    /// <summary>The attributes by which the keyring finds a secret.</summary>
    private static string[] Attributes(string key) => ["program", Program, "folder", Folders.UserData, "key", key];

    /// <summary>Encodes a text so that it is safe in file names and command lines.</summary>
    private static string Encode(string text) => Convert.ToHexStringLower(Encoding.UTF8.GetBytes(text));

    private static string Decode(string encoded) => Encoding.UTF8.GetString(Convert.FromHexString(encoded));

    /// <summary>
    /// Runs the system's own tool. The secret is passed through its standard input, where no other program sees it. Null when that fails.
    /// </summary>
    private static string? Run(string program, string? input, params string[] arguments)
    {
        // The keyring belongs to the player; tests and benchmarks leave it alone.
        if (Folders.HasSeparateData)
            return null;
        try
        {
            var start = new ProcessStartInfo(program, arguments)
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
                RedirectStandardError = true
            };
            using var tool = Process.Start(start)!;
            tool.StandardInput.Write(input);
            tool.StandardInput.Close();
            if (tool.WaitForExit(s_timeout))
                return tool.ExitCode == 0 ? tool.StandardOutput.ReadToEnd() : null;
            tool.Kill();
            return null;
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or IOException)
        {
            return null;
        }
    }

    private static string FileOf(string key) => Path.Combine(Folders.UserData, $"{Encode(key)}.secret");

    private static bool SaveOnWindows(string key, string secret)
    {
        if (Protect(Encoding.UTF8.GetBytes(secret), CryptProtectData) is not { } bytes)
            return false;
        try
        {
            File.WriteAllBytes(FileOf(key), bytes);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    private static string? ReadOnWindows(string key) =>
        File.Exists(FileOf(key)) && Protect(File.ReadAllBytes(FileOf(key)), CryptUnprotectData) is { } bytes
            ? Encoding.UTF8.GetString(bytes)
            : null;

    private static unsafe byte[]? Protect(byte[] bytes, Protection protection)
    {
        fixed (byte* start = bytes)
        {
            var input = new Blob { Size = bytes.Length, Data = (nint)start };
            if (!protection(input, 0, 0, 0, 0, 0, out var output))
                return null;
            byte[] result = new ReadOnlySpan<byte>((void*)output.Data, output.Size).ToArray();
            LocalFree(output.Data);
            return result;
        }
    }

    private delegate bool Protection(in Blob input, nint description, nint entropy, nint reserved, nint prompt, int flags, out Blob output);

    private struct Blob
    {
        public int Size;
        public nint Data;
    }

    [LibraryImport("crypt32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool CryptProtectData(
        in Blob input, nint description, nint entropy, nint reserved, nint prompt, int flags, out Blob output);

    [LibraryImport("crypt32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool CryptUnprotectData(
        in Blob input, nint description, nint entropy, nint reserved, nint prompt, int flags, out Blob output);

    [LibraryImport("kernel32.dll")]
    private static partial nint LocalFree(nint memory);
}
