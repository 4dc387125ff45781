/*
 * Checks that BlockCompressor and BlockLZ agree, and that BlockLZ refuses bad blocks. Each sample
 * is packed at levels 1 and 3 and also stored, then restored through Unpack and compared with the
 * input. The samples come from a fixed random seed, so each run tests the same bytes.
 */
using System.Linq;
using System.Text;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Tests.Net;

public class BlockLZTests
{
    [Fact]
    public void UnpacksEveryKindOfToken()
    {
        foreach (byte[] data in Samples())
        {
            Assert.Equal(data, Unpack(BlockCompressor.Pack(data, 1)));
            Assert.Equal(data, Unpack(BlockCompressor.Pack(data, 3)));
            Assert.Equal(data, Unpack(BlockCompressor.Store(data)));
        }
        // KindsUsed is read after the loop because it takes the whole sample set to reach all
        // seven kinds. A changed sample that no longer produces one of them fails here, although
        // its round trip still works.
        Assert.Equal(["1a", "1b", "3a", "3b", "3c", "3d", "3e"], BlockCompressor.KindsUsed.Order());
    }

    [Fact]
    public void RefusesDamagedBlocks()
    {
        byte[] data = Samples().Last();
        byte[] wrongLevel = BlockCompressor.Store(data, level: 2);
        Assert.Throws<ArgumentException>(() => Unpack(wrongLevel));

        byte[] packed = BlockCompressor.Pack(data, 3);
        Assert.ThrowsAny<Exception>(() => Unpack(packed[..(packed.Length / 2)]));

        byte[] sourceBeforeStart = [0b1101, 20, 20, 1, 0, 0, 0x80, 5 << 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0];
        Assert.ThrowsAny<Exception>(() => Unpack(sourceBeforeStart));
    }

    private static byte[] Unpack(byte[] block)
    {
        // The block itself states its unpacked size, so the output array is exactly that long and
        // the comparison also catches a wrong size.
        byte[] output = new byte[BlockLZ.sizeDecompressed(block)];
        BlockLZ.decompress(block, output);
        return output;
    }

    private static IEnumerable<byte[]> Samples()
    {
        yield return [];
        yield return [7, 7, 7];
        yield return Encoding.UTF8.GetBytes("a river valley of pine and bamboo");
        yield return new byte[300];
        yield return new byte[5000];

        var random = new Random(1);
        byte[] noise = new byte[40_000];
        random.NextBytes(noise);
        var mixed = new List<byte>(noise);
        while (mixed.Count < 65_000)
        {
            int length = random.Next(3, 300);
            // The shift by 0 to 11 bits makes short distances common: 40,000 >> 11 is 19. Math.Max
            // then raises the distance to at least the length, so Take always finds enough bytes.
            int back = random.Next(length, mixed.Count) >> random.Next(0, 12);
            mixed.AddRange(mixed.Skip(mixed.Count - Math.Max(back, length)).Take(length).ToArray());
            mixed.Add((byte)random.Next(256));
        }
        // A round adds up to 300 bytes, so the list can pass 65,000 and is cut to size.
        yield return mixed.Take(65_000).ToArray();
    }
}
