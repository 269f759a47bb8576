// Texts and icons as masks, white on black, through which the scene paints.
import { faBasketball } from "@fortawesome/free-solid-svg-icons/faBasketball";
import { faChair } from "@fortawesome/free-solid-svg-icons/faChair";
import { faHeadphones } from "@fortawesome/free-solid-svg-icons/faHeadphones";
import { faMicrophone } from "@fortawesome/free-solid-svg-icons/faMicrophone";
import { faPerson } from "@fortawesome/free-solid-svg-icons/faPerson";
import { faWheelchair } from "@fortawesome/free-solid-svg-icons/faWheelchair";
import openSans from "@fontsource/open-sans/files/open-sans-latin-600-normal.woff2?url";

/**
 * The keys are the icon names that the drawing code may ask for, and the type below follows them.
 */
const ICONS = {
  basketball: faBasketball,
  chair: faChair,
  headphones: faHeadphones,
  microphone: faMicrophone,
  person: faPerson,
  wheelchair: faWheelchair,
};
export type MapIcon = keyof typeof ICONS;

export type Picture = HTMLCanvasElement | HTMLImageElement;

export interface Glyphs {
  text: (text: string) => Picture;
  icon: (name: MapIcon) => Picture;
  picture: (svg: string) => Promise<Picture>;
}

const FAMILY = "Open Sans";
const FONT = `600 64px "${FAMILY}", sans-serif`;
/**
 * All masks are 96 pixels high, which leaves room above and below the 64 pixel letters.
 */
const HEIGHT = 96;

function painted(width: number, paint: (pen: CanvasRenderingContext2D) => void): HTMLCanvasElement {
  // The size is set before anything else because resizing a canvas clears it and resets its
  // drawing state.
  const canvas = Object.assign(document.createElement("canvas"), { width: Math.ceil(width), height: HEIGHT });
  const pen = canvas.getContext("2d", { willReadFrequently: true })!;
  // A new context fills with black, so the background must be painted before the fill colour turns
  // white.
  pen.fillRect(0, 0, canvas.width, HEIGHT);
  paint(Object.assign(pen, { font: FONT, fillStyle: "#fff", textAlign: "center", textBaseline: "middle" } as const));
  return canvas;
}

const glyphs: Glyphs = {
  text(text) {
    let width = 0;
    // The width must be known before the canvas is made, so the text is first measured on a
    // throwaway one with the same font. The extra 8 pixels leave 4 on either side.
    painted(1, (pen) => (width = pen.measureText(text).width + 8));
    return painted(width, (pen) => pen.fillText(text, width / 2, HEIGHT / 2));
  },
  icon(name) {
    const [width, height, , , path] = ICONS[name].icon;
    // The icon takes 80% of the height. One of 512 by 512 is scaled by 0.15 to 76.8 pixels, with
    // 9.6 left on each side.
    const scale = (HEIGHT * 0.8) / height;
    return painted(HEIGHT, (pen) => {
      pen.setTransform(scale, 0, 0, scale, (HEIGHT - width * scale) / 2, HEIGHT * 0.1);
      pen.fill(new Path2D(String(path)));
    });
  },
  // As an image, the markup can run no script and load nothing.
  async picture(svg) {
    // Encoding is needed because a # in the markup, as in a colour, would otherwise end the data
    // URL.
    const image = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(svg)}` });
    // Rejects when the image can't be decoded, so callers have to handle the failure.
    await image.decode();
    return image;
  },
};

/**
 * Shared by all callers, so the typeface is loaded once even when several maps ask at the same
 * time.
 */
let font: Promise<unknown> | undefined;

/** Without the typeface the map is lettered in the system's. */
export async function loadGlyphs(): Promise<Glyphs> {
  // A failure is swallowed and clears the promise: the current caller goes on with the fallback
  // font, and the next call tries again.
  font ??= new FontFace(FAMILY, `url(${openSans})`, { weight: "600" }).load().then(
    (face) => document.fonts.add(face),
    () => (font = undefined),
  );
  // Text must wait for this, as a canvas keeps the font it was painted with.
  await font;
  return glyphs;
}
