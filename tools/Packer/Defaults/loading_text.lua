-- Texts of the loading screen. One that is missing here shows its default.
LoadingText = {
}
