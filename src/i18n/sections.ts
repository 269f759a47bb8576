import i18next from "i18next";

/** Takes in English texts that the build has put beside the code that shows them (scripts/split-catalogues.ts). */
export function addSection(catalogue: string, texts: object): void {
  const add = () => void i18next.addResourceBundle("en-GB", catalogue, texts);
  if (i18next.store) add();
  else i18next.on("initialized", add);
}
