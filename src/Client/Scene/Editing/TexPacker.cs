using System.Numerics;

namespace Orrin.Client.Scene.Editing;

/// <summary>A rectangle of a lightmap, with its margins.</summary>
public sealed class Image(int id, int width, int height, int vertexCount, int padding)
{
    /// <summary>Its place in what was asked for.</summary>
    public int id { get; } = id;

    public int width { get; } = width + 2 * padding;

    public int height { get; } = height + 2 * padding;

    /// <summary>Vertices that are lit from it.</summary>
    public int vertexCount { get; } = vertexCount;

    public int x { get; internal set; }

    public int y { get; internal set; }

    public int atlasIndex { get; internal set; } = -1;
}

/// <summary>Lays the lightmaps of things into as many atlases as they need. Whatever shares an atlas also fits into one mesh.</summary>
public sealed class TexPacker
{
    private const int MostVertices = 65534;

    /// <summary>Of the last <see cref="Pack"/>.</summary>
    public int atlasCount { get; private set; }

    /// <param name="imgWidthHeights">Width, height and vertices of each.</param>
    /// <param name="maxDimension">Side of an atlas.</param>
    /// <returns>In the same order.</returns>
    public Image[] Pack(IReadOnlyList<Vector3> imgWidthHeights, int maxDimension, int padding)
    {
        Image[] images = [.. imgWidthHeights.Select((size, i) => new Image(i, (int)size.X, (int)size.Y, (int)size.Z, padding))];
        atlasCount = 1;
        var atlas = NewAtlas(maxDimension);
        foreach (var image in Sort(images))
        {
            if (!atlas.TryPlace(image))
            {
                atlas = NewAtlas(maxDimension);
                atlasCount++;
                if (!atlas.TryPlace(image))
                    throw new ArgumentException(
                        $"a lightmap of {image.width} x {image.height} for {image.vertexCount} vertices fits no atlas");
            }
            image.atlasIndex = atlasCount - 1;
        }
        LogSystem.Log("Lightmap atlas num : ", atlasCount);
        return images;
    }

    /// <summary>The hardest to place come first.</summary>
    private static IOrderedEnumerable<Image> Sort(Image[] images)
    {
        float ratio = images.Max(image => image.height) / (float)images.Max(image => image.width);
        return images
            .OrderByDescending(image => ratio > 2 ? image.height : ratio < 0.5f ? image.width : image.width * image.height)
            .ThenBy(image => image.vertexCount);
    }

    private static Part NewAtlas(int side) => new(0, 0, side, side, MostVertices);

    /// <summary>A free rectangle. What is placed in it cuts it in two: one part as wide or as high as the image, and the rest.</summary>
    private sealed class Part(int x, int y, int width, int height, int vertices)
    {
        private const float BudgetShare = 1 / 1024f;

        private (Part First, Part Other)? _parts;
        private bool _isTaken;

        public bool TryPlace(Image image)
        {
            if (_parts is var (first, other))
                return first.TryPlace(image) || other.TryPlace(image);
            if (_isTaken || width < image.width || height < image.height || vertices < image.vertexCount)
                return false;
            if (width == image.width && height == image.height)
            {
                (image.x, image.y, _isTaken) = (x, y, true);
                return true;
            }
            _parts = width - image.width > height - image.height ? CutRight(image) : CutAbove(image);
            return _parts.Value.First.TryPlace(image);
        }

        private (Part, Part) CutRight(Image image)
        {
            int own = Budget(image, image.width);
            return (new(x, y, image.width, height, own), new(x + image.width, y, width - image.width, height, vertices - own));
        }

        private (Part, Part) CutAbove(Image image)
        {
            int own = Budget(image, image.height);
            return (new(x, y, width, image.height, own), new(x, y + image.height, width, height - image.height, vertices - own));
        }

        private int Budget(Image image, int side) => Math.Max(image.vertexCount, (int)(vertices * side * BudgetShare));
    }
}
