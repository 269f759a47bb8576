/*
 * Converts embed widgets between the stored record, the values a form edits and the request body,
 * and checks those values. A saved widget enters through `embedWidgetToForm`, a new one through
 * `newEmbedForm`, and both yield the same shape. `validateEmbedWidget` takes the complete values,
 * while `embedFormToBody` accepts a part of them, so a save can leave untouched fields out.
 */
import { failing, isSiteAddress, themeProblems } from "@/kernel/site-widgets/widget-checks";
import { byteSize } from "@/kit/values/byte-size";
import { toSecureWebAddress } from "@/kit/values/web-address";
import type { EmbedWidget } from "../embed-widgets";

type Translate = (key: string, values?: Record<string, unknown>) => string;

/**
 * The name and button label are measured in string length, the message and CSS in bytes. The
 * difference shows with emoji: 251 party poppers have a length of 502 but take 1004 bytes in
 * UTF-8, over the 1000 allowed for a message.
 */
const LIMITS = {
  nameLength: 120,
  messageBytes: 1000,
  perPage: { min: 1, max: 24 },
  buttonLabelLength: 40,
  customCssBytes: 16_000,
};

const DEFAULT_THEME = {
  primary_color: "#2B50D6",
  button_text_color: "#FFFFFF",
  background_color: "#FFFFFF",
  text_color: "#1D2026",
  muted_text_color: "#555A65",
  border_radius: "8px",
  button_label: "",
};
/**
 * Picked by suffix, so a new default whose key ends in `_color` gets the hex check without further
 * work. The radius and the button label stay out.
 */
export const THEME_COLORS = Object.keys(DEFAULT_THEME).filter((key) => key.endsWith("_color"));

/**
 * The id and the snippets are dropped because they aren't editable settings. Any success mode
 * other than "redirect" becomes "message", and stored theme keys win over the defaults, which fill
 * the gaps. `listingPerPage` is widened to text and null because a number input can hold either
 * while someone types.
 */
export function embedWidgetToForm(widget: EmbedWidget) {
  const { id: _, embedSnippets: _snippets, themeConfig, successMode, ...settings } = widget;
  return {
    ...settings,
    successMode: successMode === "redirect" ? ("redirect" as const) : ("message" as const),
    listingPerPage: widget.listingPerPage as number | string | null,
    themeConfig: { ...DEFAULT_THEME, ...themeConfig } as Record<string, unknown> & typeof DEFAULT_THEME,
  };
}
export type EmbedWidgetFormValues = ReturnType<typeof embedWidgetToForm>;

/**
 * An empty `eventId` stands for no event and turns into null in the body. The theme is the shared
 * defaults object itself, so edits must build a new object rather than change it in place.
 */
export const newEmbedForm = (eventId = ""): EmbedWidgetFormValues => ({
  name: "",
  eventId,
  allowedOrigins: [],
  successMode: "message",
  successRedirectUrl: "",
  successMessage: "",
  listingPerPage: 6,
  themeConfig: DEFAULT_THEME,
  customCss: "",
  enabled: true,
});

/** The body that sets these values. What isn't among them stays as it is. */
export const embedFormToBody = (values: Partial<EmbedWidgetFormValues>) => ({
  name: values.name?.trim(),
  event_id: values.eventId === "" ? null : values.eventId,
  allowed_origins: values.allowedOrigins?.map((site) => site.trim()).filter(Boolean),
  success_mode: values.successMode,
  success_redirect_url: values.successRedirectUrl?.trim(),
  success_message: values.successMessage,
  listing_per_page: values.listingPerPage === undefined ? undefined : Number(values.listingPerPage),
  theme_config: values.themeConfig,
  custom_css: values.customCss,
  enabled: values.enabled,
});

/**
 * Gives problems in the same nesting as the values, with an empty object when there are none. A
 * check that passes yields false, which `failing` leaves out.
 */
export function validateEmbedWidget(values: EmbedWidgetFormValues, t: Translate): object {
  const { name, successMode, successRedirectUrl, successMessage, listingPerPage, themeConfig, customCss } = values;
  const { nameLength, messageBytes, perPage, buttonLabelLength, customCssBytes } = LIMITS;
  const say = (key: string, limits?: Record<string, number>) => t(`eventEmbeds:validation.${key}`, limits);
  // Empty text and null both become 0 and so fall below the minimum of 1. "12" passes as 12, while
  // 2.5 fails the integer test.
  const count = Number(listingPerPage);
  // Worked out in either mode but reported only for "redirect", so an address left over from the
  // other choice can't block a save.
  const redirectProblem = successRedirectUrl.trim()
    ? !toSecureWebAddress(successRedirectUrl) && say("redirectHttps")
    : say("redirectRequired");
  return (
    failing({
      name: name.trim() ? name.length > nameLength && say("maxCharacters", { max: nameLength }) : t("common:required"),
      allowedOrigins: failing(values.allowedOrigins.map((site) => !isSiteAddress(site) && say("fullUrl"))),
      successRedirectUrl: successMode === "redirect" && redirectProblem,
      successMessage:
        successMode === "message" &&
        byteSize(successMessage) > messageBytes &&
        say("messageBytes", { max: messageBytes }),
      listingPerPage:
        !(Number.isInteger(count) && count >= perPage.min && count <= perPage.max) && say("perPageRange", perPage),
      themeConfig: failing({
        ...themeProblems(themeConfig, THEME_COLORS, { hexColor: say("hexColor"), borderRadius: say("borderRadius") }),
        button_label:
          themeConfig.button_label.length > buttonLabelLength && say("maxCharacters", { max: buttonLabelLength }),
      }),
      customCss: byteSize(customCss) > customCssBytes && say("customCssBytes", { max: customCssBytes }),
    }) ?? {}
  );
}
