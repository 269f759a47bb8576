/*
 * Uploads a picture for the ticket's text. A file that declares itself a JPEG goes up as it is;
 * any other is decoded, redrawn on a canvas and encoded anew, and a failure on the way rejects
 * before anything is uploaded.
 */
import { uploadEditorImage } from "@/kernel/uploads/editor-media";

const JPEG_QUALITY = 0.92;

/** What is transparent turns white. */
async function convertImageToJpeg(file: File): Promise<Blob> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    const [width, height] = [image.naturalWidth || image.width, image.naturalHeight || image.height];
    if (!width || !height) throw new Error("Decoded image has zero dimensions; cannot convert to JPEG");
    const canvas = Object.assign(document.createElement("canvas"), { width, height });
    const context = canvas.getContext("2d");
    if (!context) throw new Error("Canvas 2D context unavailable; cannot convert to JPEG");
    // JPEG has no transparency, so the white must be down before the picture is drawn; clear
    // pixels would otherwise come out black.
    context.fillStyle = "#ffffff";
    context.fillRect(0, 0, width, height);
    context.drawImage(image, 0, 0, width, height);
    const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, "image/jpeg", JPEG_QUALITY));
    if (!jpeg) throw new Error("canvas.toBlob returned null");
    return jpeg;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

/** Stores a picture of the ticket's text as a JPEG, which every PDF can hold. */
export async function uploadPdfPicture(file: File): Promise<string> {
  if (file.type === "image/jpeg") return uploadEditorImage(file);
  // Only the last extension goes: "plan.v2.png" becomes "plan.v2.jpg".
  const name = `${file.name.replace(/\.[^.]*$/, "")}.jpg`;
  return uploadEditorImage(new File([await convertImageToJpeg(file)], name, { type: "image/jpeg" }));
}
