/*
 * Replaces the instance's `getFixedT`, so that the translate functions it hands out share one map
 * of finished texts. An entry depends on the scope, the key and the values, and the whole map is
 * emptied when texts are added or removed or the language changes.
 */
import type { i18n, ThirdPartyModule } from "i18next";

type Translate = (...asked: unknown[]) => unknown;

const MOST_REMEMBERED = 5000;

const isPlain = (value: unknown): boolean => ["string", "number", "boolean", "undefined"].includes(typeof value);

/** A text is looked up once for the same values: every menu and card asks for dozens each time that it is drawn. */
export const rememberedTexts: ThirdPartyModule = {
  type: "3rdParty",
  init(instance: i18n) {
    const texts = new Map<string, unknown>();
    instance.store.on("added", () => texts.clear());
    instance.store.on("removed", () => texts.clear());
    instance.on("languageChanged", () => texts.clear());

    const getFixedT = instance.getFixedT.bind(instance) as unknown as (...scope: unknown[]) => Translate;
    instance.getFixedT = ((...scope: unknown[]) => {
      const translate = getFixedT(...scope);
      const place = JSON.stringify(scope);
      // i18next keeps the language, namespace and key prefix as properties of the function, so the
      // wrapper has to carry them too.
      return Object.assign((key: unknown, values?: object, ...rest: unknown[]) => {
        // Lists of keys, further arguments and values such as objects go straight to i18next and
        // aren't remembered.
        const isOften = typeof key === "string" && !rest.length && Object.values(values ?? {}).every(isPlain);
        if (!isOften) return translate(key, values, ...rest);
        const asked = place + key + (values ? JSON.stringify(values) : "");
        if (texts.size > MOST_REMEMBERED) texts.clear();
        if (!texts.has(asked)) texts.set(asked, translate(key, values));
        return texts.get(asked);
      }, translate);
    }) as unknown as i18n["getFixedT"];
  },
};
