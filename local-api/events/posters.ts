/*
 * Draws posters as SVG text and serves them by event id. The helpers return fragments, posters
 * joins them into one drawing per event, and the route wraps a drawing in its svg element. Adding
 * the routes also writes poster addresses into the events, so these must be in the world by then.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";

const repeat = (count: number, draw: (place: number) => string) =>
  Array.from({ length: count }, (_, place) => draw(place)).join("");

/**
 * The rectangle finds its gradient by the id "sky", so a drawing should hold one sky. Setting x2
 * to 0 and y2 to 1 turns the gradient from sideways to downwards.
 */
const sky = (top: string, bottom: string) =>
  `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>
   <rect width="600" height="400" fill="url(#sky)"/>`;

/**
 * Multiplying and taking the remainder scatters the stars without chance, so they are the same on
 * every start. Star 5 gets cx 685 % 600 = 85, cy 725 % 280 = 165 and radius 2.
 */
const stars = repeat(
  46,
  (n) => `<circle cx="${(n * 137) % 600}" cy="${(n * n * 29) % 280}" r="${1 + (n % 3) / 2}" fill="#fff" opacity=".6"/>`,
);

/**
 * The point given is the lantern's middle. Its cord is drawn first, so the body covers the end,
 * and stays outside the scaled group, so its length doesn't depend on size.
 */
const lantern = (x: number, y: number, size: number) =>
  `<path d="M${x} 0V${y}" stroke="#f6d9a0" opacity=".4"/>
   <g transform="translate(${x} ${y}) scale(${size})">
     <circle r="62" fill="#ffb347" opacity=".1"/><circle r="44" fill="#ffb347" opacity=".16"/>
     <ellipse rx="26" ry="31" fill="#ffb347"/><ellipse rx="13" ry="31" fill="#ffe2a3"/>
     <path d="M-11-34h22v6h-22zM-11 28h22v6h-22z" fill="#7a3b1d"/>
   </g>`;

const festival = (top: string, bottom: string, glow: string) =>
  `${sky(top, bottom)}${stars}
   ${repeat(3, (n) => `<path d="M-20 ${190 - n * 45}C140 ${40 - n * 30} 330 ${260 - n * 50} 620 ${80 - n * 35}" fill="none" stroke="${glow}" stroke-width="${46 - n * 12}" opacity="${0.38 - n * 0.09}"/>`)}
   <path d="M0 290l110-80 90 62 120-96 130 104 70-50 80 56v114H0z" fill="#0d2230" opacity=".75"/>
   <path d="M0 330q300-56 600 0v70H0z" fill="#081820"/>
   ${repeat(3, (n) => `<path transform="translate(${205 + n * 95} ${n === 1 ? 322 : 328}) scale(${n === 1 ? 1.4 : 0.9})" d="M-36 0L0-50 36 0H9L0-24-9 0z" fill="#ffd98a"/>`)}`;

/** Drawings for some of the seeded events, by their ids. */
const posters: Record<string, string> = {
  101: `${sky("#101b45", "#3d2b6b")}${stars}${lantern(90, 150, 0.9)}${lantern(195, 262, 0.7)}${lantern(300, 190, 1.7)}${lantern(415, 110, 0.8)}${lantern(515, 240, 1.05)}`,
  102: `${sky("#5b1236", "#2c0a24")}
    ${repeat(7, (n) => `<circle cx="300" cy="205" r="${130 + n * 34}" fill="none" stroke="#e0567c" opacity="${0.4 - n * 0.05}" stroke-width="2"/>`)}
    <path d="M195 85l72 62h66l72-62 8 140-113 100-113-100z" fill="#f2803a"/>
    <path d="M209 116l36 34-40 24zM391 116l-36 34 40 24z" fill="#5b1236"/>
    <path d="M187 225l78 10 35 90zM413 225l-78 10-35 90z" fill="#fff1df"/>
    <path d="M240 203l34 12-18 9zM360 203l-34 12 18 9zM286 304h28l-14 22z" fill="#2c0a24"/>`,
  105: festival("#06202f", "#0f5c5a", "#5ff2b8"),
  107: `${sky("#f7c667", "#e8793a")}<circle cx="300" cy="215" r="92" fill="#fff3cf"/>
    <path d="M0 270q150-60 300-15t300-20v165H0z" fill="#b9542a"/><path d="M0 320q200-55 380-10t220 0v90H0z" fill="#71331f"/>`,
  108: festival("#1b1240", "#6b2f73", "#ff9ad1"),
};

export function addPosterRoutes({ app, world }: Api): void {
  // An event that has an image already keeps it.
  for (const event of world.events.all(({ id, imageURL }) => id in posters && !imageURL)) {
    event.imageURL = `/api/posters/${event.id}.svg`;
    event.imageURLs = { en: event.imageURL };
  }

  app.get("/api/posters/:file", (c) => {
    // parseInt stops at the first character that is no digit, so "101.svg" finds 101. A name that
    // doesn't start with a number gives NaN, which has no drawing and ends in the 404.
    const drawing = posters[parseInt(c.req.param("file"))];
    if (!drawing) throw new Refusal(404, "There is no such poster");
    return c.body(
      `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400" viewBox="0 0 600 400">${drawing}</svg>`,
      200,
      {
        "Content-Type": "image/svg+xml",
        "Cache-Control": "public, max-age=86400",
      },
    );
  });
}
