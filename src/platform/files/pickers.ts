export interface PickOptions {
  /** As the attribute of a file input. */
  accept?: string;
  multiple?: boolean;
  /** Has a phone open its camera in place of the chooser. */
  capture?: "environment" | "user";
}

/** Opens the system's chooser; none picked means canceled. Call it inside the tap. */
export function pickFiles({ accept = "", multiple = false, capture }: PickOptions): Promise<File[]> {
  // A few seconds after the tap the chooser stays shut without any event, and the caller would wait for ever.
  if (navigator.userActivation?.isActive === false)
    return Promise.reject(new Error("the tap is too long ago"));
  const input = Object.assign(document.createElement("input"), {
    type: "file",
    accept,
    multiple,
    hidden: true,
  });
  if (capture) input.setAttribute("capture", capture);
  return new Promise((resolve) => {
    const end = () => {
      input.remove();
      resolve([...(input.files ?? [])]);
    };
    input.addEventListener("change", end);
    input.addEventListener("cancel", end);
    // Nobody tapped this element, so its click must not close what closes at a tap outside.
    input.addEventListener("click", (event) => event.stopPropagation());
    // WebKit collects an input outside the document while its chooser is open.
    document.body.append(input);
    input.click();
  });
}

export const imagePicker = {
  pickFromLibrary: ({ videos, multiple }: { videos: boolean; multiple: boolean }) =>
    pickFiles({ accept: videos ? "image/*,video/*" : "image/*", multiple }),
  takePhoto: () => pickFiles({ accept: "image/*", capture: "environment" }),
  /** The system's camera app takes the photo, so the page needs no permission. */
  requestCameraPermission: async () => ({ granted: true, canAskAgain: true }),
};

export const documentPicker = {
  /** Any file: phones grey out extensions that they don't know, such as ".md". */
  pickDocuments: () => pickFiles({}),
};
