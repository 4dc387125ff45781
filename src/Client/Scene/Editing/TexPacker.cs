using System.Numerics;

namespace Orrin.Client.Scene.Editing;

/// <summary>A lightmap's rectangle in an atlas, with its margins.</summary>
public sealed class Image(int id, int width, int height, int vertexCount, int padding)
{
    /// <summary>The index in the list that <see cref="TexPacker.Pack"/> was given.</summary>
    public int id { get; } = id;

    public int width { get; } = width + 2 * padding;

    public int height { get; } = height + 2 * padding;

    /// <summary>The number of vertices that use the lightmap.</summary>
    public int vertexCount { get; } = vertexCount;

    public int x { get; internal set; }

    public int y { get; internal set; }

    public int atlasIndex { get; internal set; } = -1;
}

/// <summary>Packs the lightmaps of things into as many atlases as they need. The things of one atlas also fit into one mesh.</summary>
public sealed class TexPacker
{
    private const int MaxVertices = 65534;

    /// <summary>The number of atlases of the last <see cref="Pack"/>.</summary>
    public int atlasCount { get; private set; }

    /// <param name="imgWidthHeights">The width, height and vertex count of each lightmap.</param>
    /// <param name="maxDimension">The side of an atlas.</param>
    /// <returns>The lightmaps in the same order.</returns>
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

    /// <summary>Large lightmaps come first.</summary>
    private static IOrderedEnumerable<Image> Sort(Image[] images)
    {
        float ratio = images.Max(image => image.height) / (float)images.Max(image => image.width);
        return images
            .OrderByDescending(image => ratio > 2 ? image.height : ratio < 0.5f ? image.width : image.width * image.height)
            .ThenBy(image => image.vertexCount);
    }

    private static Part NewAtlas(int side) => new(0, 0, side, side, MaxVertices);

    /// <summary>A rectangle of an atlas: free, taken by an image, or cut in two.</summary>
    private sealed class Part(int x, int y, int width, int height, int vertices)
    {
        /// <summary>
        /// When a rectangle is cut in two, the part for the image gets this share of the vertices for each pixel of its new width or
        /// height, but at least as many as the image needs.
        /// </summary>
        private const float VertexSharePerPixel = 1 / 1024f;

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
            int budget = VertexBudget(image, image.width);
            return (new(x, y, image.width, height, budget), new(x + image.width, y, width - image.width, height, vertices - budget));
        }

        private (Part, Part) CutAbove(Image image)
        {
            int budget = VertexBudget(image, image.height);
            return (new(x, y, width, image.height, budget), new(x, y + image.height, width, height - image.height, vertices - budget));
        }

        private int VertexBudget(Image image, int side) =>
            Math.Clamp((int)(vertices * side * VertexSharePerPixel), image.vertexCount, vertices);
    }
}
