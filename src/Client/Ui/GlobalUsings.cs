// Two namespaces have a colour and a rectangle; the interface means those it draws with.
global using Color = Kiv.Engine.Drawing.Color;
global using Rect = Kiv.Engine.Drawing.Rect;
