global using Color = Kiv.Common.Color;
global using Rect = Kiv.Common.Rect;
