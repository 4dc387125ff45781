// The data of the objects that one call draws: three rows of the world matrix, then scale and offset in the lightmap.
layout(std140) uniform Objects
{
    vec4 ObjectRows[1024];
};

#ifdef SKINNED
layout(std140) uniform Bones
{
    vec4 BoneRows[1020];
};
#endif

#ifdef VERTEX
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec4 inTangent;
layout(location = 3) in vec4 inColor;
layout(location = 4) in vec2 inUv;
layout(location = 5) in vec2 inUv2;
layout(location = 6) in vec4 inBones;
layout(location = 7) in vec4 inWeights;
layout(location = 8) in float inFirstObject;
layout(location = 9) in float inTile;

struct Place
{
    vec4 X, Y, Z;
};

int firstRow()
{
    return (int(inFirstObject) + gl_InstanceID + int(inTile)) * 4;
}

// The matrix from this vertex to the world.
Place vertexPlace()
{
#ifdef SKINNED
    Place place = Place(vec4(0.0), vec4(0.0), vec4(0.0));
    for (int i = 0; i < 4; i++)
    {
        int row = int(inBones[i]) * 3;
        place.X += BoneRows[row] * inWeights[i];
        place.Y += BoneRows[row + 1] * inWeights[i];
        place.Z += BoneRows[row + 2] * inWeights[i];
    }
    return place;
#else
    int row = firstRow();
    return Place(ObjectRows[row], ObjectRows[row + 1], ObjectRows[row + 2]);
#endif
}

vec3 toWorldPoint(Place place, vec3 point)
{
    vec4 p = vec4(point, 1.0);
    return vec3(dot(place.X, p), dot(place.Y, p), dot(place.Z, p));
}

vec3 toWorldDirection(Place place, vec3 direction)
{
    return vec3(dot(place.X.xyz, direction), dot(place.Y.xyz, direction), dot(place.Z.xyz, direction));
}

vec2 lightmapUv()
{
    vec4 place = ObjectRows[firstRow() + 3];
    return inUv2 * place.xy + place.zw;
}
#endif
