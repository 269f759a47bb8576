import type { i18n, ThirdPartyModule } from "i18next";

type Translate = (...asked: unknown[]) => unknown;

/** A text without values is looked up once: every menu and card asks for dozens each time that it is drawn. */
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
      return Object.assign((key: unknown, ...rest: unknown[]) => {
        if (typeof key !== "string" || rest.length) return translate(key, ...rest);
        if (!texts.has(place + key)) texts.set(place + key, translate(key));
        return texts.get(place + key);
      }, translate);
    }) as unknown as i18n["getFixedT"];
  },
};
