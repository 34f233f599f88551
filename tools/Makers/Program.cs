using Kelmo.Makers;

Palette.Paint().Save("/tmp/palette.png");
