// How the built pages read texts: scripts/build/split-catalogues.ts has written a file for each language and catalogue.
declare const __TEXTS_FOLDER__: string;
declare const __SPLIT_CATALOGUES__: string[];

/** Whether a page loads only those sections of the catalogue that its code seems to name. */
export const isSplit = (catalogue: string): boolean => __SPLIT_CATALOGUES__.includes(catalogue);

export async function readTexts<Kind>(language: string, name: string): Promise<Kind> {
  const answer = await fetch(`/${__TEXTS_FOLDER__}/${language}/${name}.json`);
  if (!answer.ok) throw new Error(`${answer.url} answered ${answer.status}`);
  return answer.json() as Promise<Kind>;
}
