// Runs in the boot page's head, before anything is drawn.
import "./older-browsers";
import { startAgainSoon } from "../../kernel/boot-loader";
import { appConfig } from "../../kernel/config";
import { isLinkPage } from "../../kernel/link-pages";
import { giveHeadStart } from "./head-start";
import { offerPhoneApp } from "./own-domain";

// The address of a linked page is its key, and the phone app is for organisers.
if (isLinkPage(location.pathname)) document.write('<meta name="referrer" content="no-referrer">');
else offerPhoneApp(location.hostname, (markup) => document.write(markup));

// A file's own error doesn't rise to the window, but passes it on its way down.
function askAgain({ target }: Event): void {
  if (target instanceof HTMLScriptElement && target.type === "module") startAgainSoon();
  // Safari takes a lost preload for the file itself, over reloads too, until a request of another kind has brought it.
  if (target instanceof HTMLLinkElement && target.rel.includes("preload")) fetch(target.href).catch(() => {});
}
addEventListener("error", askAgain, true);
giveHeadStart();

const top = innerWidth >= 801 ? "top-bg.webp" : "top-bg-mobile.webp";
const ambient = [top, "main-bg-shadow-bottom.png", "main-bg-shadow-bottom-right.png"].map(
  (name) =>
    new Promise<void>((settled) => {
      const image = new Image();
      image.onload = image.onerror = () => settled();
      image.src = `/resources/images/${name}`;
      if (image.complete) settled();
    }),
);
void Promise.all(ambient).then(() => document.documentElement.classList.add("ks-ambient-ready"));

// Nothing is measured and no advertising is stored until the visitor has agreed.
const layer = (window.dataLayer ??= []);
function gtag(..._entry: unknown[]): void {
  // The tag manager takes only the argument object itself for a command.
  // oxlint-disable-next-line prefer-rest-params
  layer.push(arguments);
}
gtag("consent", "default", {
  ad_storage: "denied",
  ad_user_data: "denied",
  ad_personalization: "denied",
  analytics_storage: "denied",
  wait_for_update: 500,
});
window.__ksrGoogleConsentDefaultsQueued = true;

// A page served from this machine has the local API beside it.
window.__KSR_PUBLIC_API_BASE__ = location.hostname === "127.0.0.1" ? location.origin : appConfig.PUBLIC_API_BASE;
