global using Color = Kiv.Common.Color;
