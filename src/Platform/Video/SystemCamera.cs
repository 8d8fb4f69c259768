using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>The system's camera, a back-facing one if there is a choice. It is open only while it streams.</summary>
public sealed unsafe class SystemCamera : CameraSource
{
    /// <summary>R, G, B, A in memory on little-endian machines.</summary>
    const SDL_PixelFormat Rgba = SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888;

    SDL_Camera* _camera;
    bool _isInitialized;

    protected override bool Open(int requestedWidth, int requestedHeight)
    {
        _isInitialized = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
        if (!_isInitialized || FindDevice() is not { } device)
        {
            Log.Info("There is no camera");
            return false;
        }
        var format = ClosestFormat(device, requestedHeight);
        _camera = SDL_OpenCamera(device, &format);
        if (_camera is null) Log.Info($"The camera can't be opened: {SDL_GetError()}");
        return _camera is not null;
    }

    protected override bool Read(Texture target)
    {
        if (_camera is null) return false;
        // Frames are queued; all but the newest are dropped. There are none until the player has allowed the camera.
        SDL_Surface* newest = null, next;
        while ((next = SDL_AcquireCameraFrame(_camera, null)) is not null)
        {
            if (newest is not null) SDL_ReleaseCameraFrame(_camera, newest);
            newest = next;
        }
        if (newest is null) return false;
        var pixels = new ReadOnlySpan<byte>((void*)newest->pixels, newest->pitch * newest->h);
        CopyFrame(pixels, newest->w, newest->h, newest->pitch, target);
        SDL_ReleaseCameraFrame(_camera, newest);
        return true;
    }

    protected override void Close()
    {
        if (_camera is not null) SDL_CloseCamera(_camera);
        if (_isInitialized) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
        _camera = null;
        _isInitialized = false;
    }

    static SDL_CameraID? FindDevice()
    {
        using var devices = SDL_GetCameras();
        if (devices is null || devices.Count == 0) return null;
        for (int i = 0; i < devices.Count; i++)
            if (SDL_GetCameraPosition(devices[i]) == SDL_CameraPosition.SDL_CAMERA_POSITION_BACK_FACING) return devices[i];
        return devices[0];
    }

    /// <summary>One of the camera's own sizes, because SDL would stretch its frames to any other. SDL converts the pixel format.</summary>
    static SDL_CameraSpec ClosestFormat(SDL_CameraID device, int height)
    {
        var best = new SDL_CameraSpec { width = 640, height = 480 };
        int count;
        var formats = SDL_GetCameraSupportedFormats(device, &count);
        for (int i = 0; formats is not null && i < count; i++)
            if (i == 0 || Math.Abs(formats[i]->height - height) < Math.Abs(best.height - height)) best = *formats[i];
        SDL_free(formats);
        return best with
        {
            format = Rgba,
            colorspace = SDL_Colorspace.SDL_COLORSPACE_SRGB,
            framerate_numerator = 30,
            framerate_denominator = 1,
        };
    }
}
