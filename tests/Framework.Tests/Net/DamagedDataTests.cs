/*
 * Feeds a million randomly damaged frames through NetDataProcesser into GameCore and checks that
 * none is refused or throws and that memory doesn't keep growing. Samples builds good frames,
 * Damage spoils a copy of one, and Feed hands it over. One processer serves the whole run, so
 * bytes left by a damaged frame also meet the next one. At the end good messages must still
 * arrive.
 */
using System.Linq;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Net;

public class DamagedDataTests
{
    private const int Frames = 1_000_000;

    /// <summary>The whole path from the received bytes to the object model.</summary>
    [Fact]
    public void AMillionDamagedFramesDoNoHarm()
    {
        using var log = new LogCapture();
        LogSystem.mDebugLevel = EnumLogLevel.NoLog;
        ServerMessages.DescribeTables();
        var core = new GameCore();
        var processer = new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = core };
        byte[][] samples = Samples();
        var random = new Random(20240506);

        long memory = 0;
        for (int i = 0; i < Frames; i++)
        {
            // The baseline is taken after 250,000 frames, so buffers and caches that fill early
            // don't count as growth.
            if (i == Frames / 4)
                memory = GC.GetTotalMemory(forceFullCollection: true);
            processer.SetSimpleProtocol(random.Next(2) == 0);
            Feed(Damage(samples[random.Next(samples.Length)], random));
        }
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true), 0, memory + 20_000_000);

        // The first good message may still end up behind a damaged one that lost its end.
        processer.SetSimpleProtocol(false);
        int received = 0;
        core.SetMainCustomListener(5, (_, args, _) => received = args.GetInt32(0));
        Feed(Wire.Frame(Wire.Custom(5, 6)));
        Feed(Wire.Frame(Wire.Custom(5, 7)));
        Assert.Equal(7, received);

        void Feed(byte[] frame) => Assert.True(processer.OnReciveData(frame, 0, frame.Length));
    }

    private static byte[][] Samples()
    {
        byte[][] plain = [.. ServerMessages.All.Select(sample => Wire.Message(sample.Id, sample.Write)), Wire.Custom(5, 6)];
        byte[][] packed =
        [
            Wire.Batch(plain),
            Wire.Batch(Wire.Batch(plain[..9]), Wire.Batch(plain[9..])),
            Wire.Compress(GlobalServerMsg.SERVER_CP_CUSTOM, Wire.Custom(5, 6), level: 1),
            Wire.Compress(GlobalServerMsg.SERVER_CP_CUSTOM, new byte[300], level: 1),
            Wire.Compress(GlobalServerMsg.SERVER_CP_CUSTOM, new byte[300], level: 3),
        ];
        return [.. plain.Concat(packed).Select(Wire.Frame)];
    }

    private static byte[] Damage(byte[] frame, Random random)
    {
        // One frame in four is cut short by at least a byte and closed with a new end mark, so
        // that it still reaches the decoder as a message. The spread copies the bytes, which keeps
        // the shared sample intact.
        byte[] damaged = random.Next(4) == 0 ? [.. frame[..random.Next(frame.Length)], 0xEE, 0xEE] : [.. frame];
        // Between zero and three bytes are replaced, so some frames stay whole and good and bad
        // ones mix.
        for (int i = random.Next(4); i > 0; i--)
            damaged[random.Next(damaged.Length)] = random.Next(3) == 0 ? (byte)0xFF : (byte)random.Next(256);
        return damaged;
    }
}
