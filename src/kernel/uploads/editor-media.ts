/*
 * Turns what a writer adds to a rich text into something the text can hold: a picture becomes the
 * address it is stored under, a pasted media address a paragraph with an iframe. Addresses with
 * /shorts/ get a player built here, others the one that the oEmbed service sends. Uploads reject
 * with a message fit for showing, whereas a player that can't be had is logged and gives an empty
 * string.
 */
import { getI18n } from "react-i18next";
import { completeAddress, toSecureWebAddress } from "@/kit/values/web-address";
import { ApiErrorList } from "../api/api-fetch";
import { isObject } from "../api/loose-values";
import { appConfig } from "../config";
import { StorageRefusal, uploadToStorage } from "./upload-to-storage";

/** Stores a picture of a rich text; a failure's message is what the editor shows. */
export async function uploadEditorImage(file: File): Promise<string> {
  try {
    // Awaited here, since a bare return would let the rejection pass by the catch.
    return await uploadToStorage(file);
  } catch (cause) {
    const hasAnswer = cause instanceof StorageRefusal || cause instanceof ApiErrorList;
    throw new Error(hasAnswer ? `HTTP Error: ${cause.status}` : getI18n().t("common:imageUploadFailed"), { cause });
  }
}

/** The same for a text that goes out by email: a mailbox can follow only a complete address. */
export const uploadEmailImage = async (file: File): Promise<string> =>
  new URL(await uploadEditorImage(file), location.href).href;

const FILLING_STYLE = "top: 0; left: 0; width: 100%; height: 100%; position: absolute; border: 0;";
const FIXED_STYLE = "height: 326px; width: 580px; border: 0; background: black;";

function shortVideoPlayer(address: string): string {
  // Ampersands go first: the other way round, the one in a quote's own entity would be escaped
  // again.
  const source = address.replace("/shorts/", "/embed/").replaceAll("&", "&amp;").replaceAll('"', "&quot;");
  const allow = "accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share";
  return `<iframe width="100%" height="512" src="${source}" title="YouTube video player" frameborder="0" allow="${allow}" allowfullscreen></iframe>`;
}

async function playerFromService(address: string): Promise<string> {
  if (!appConfig.OEMBED_URL) throw new Error("No oEmbed service is set.");
  const query = new URLSearchParams({ url: address, iframe: "1", api_key: appConfig.IFRAME_API_KEY });
  const answer = await fetch(`${appConfig.OEMBED_URL}?${query}`);
  const body: unknown = await answer.json();
  // Splitting drops the wrappers' opening tags with the text before the first iframe. Their
  // closing tags are still at the end and go below.
  const frame = isObject(body) && typeof body.html === "string" ? body.html.split("<iframe")[1] : undefined;
  if (!answer.ok || frame === undefined) throw new Error(`The oEmbed service has no player for it (${answer.status}).`);
  // Both replacements are literal: a style that differs from FILLING_STYLE by a single space stays
  // as it came.
  return `<iframe${frame}`.replace("</div></div>", "").replace(FILLING_STYLE, FIXED_STYLE);
}

/** The paragraph with the player for a pasted address, or "" when there is none. */
export async function resolveMedia(pasted: string): Promise<string> {
  const address = completeAddress(pasted);
  try {
    const short = address.includes("/shorts/") && toSecureWebAddress(address);
    return `<p>${short ? shortVideoPlayer(short) : await playerFromService(address)}</p>`;
  } catch (failure) {
    console.error("media_url_resolver error", failure);
    return "";
  }
}
