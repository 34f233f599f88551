Switches = {
  ClientConfig = { LoadingBackgrounds = "village.jpg,glade.jpg" },
}
