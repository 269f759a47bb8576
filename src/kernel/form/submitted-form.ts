// The form that is being submitted, and what it does for two people at one record. The screen tests ask when its request
// comes.

interface Care {
  element: HTMLFormElement | null;
  /** It looks whether somebody else has changed the same, before it sends anything. */
  looksFirst: boolean;
  /** Its input is found again after a reload, also once somebody else has saved the record. */
  findsInput: boolean;
  /** What it makes is new, and its input outlives a reload. The same entry then makes the same, not another. */
  entry?: string;
}

let submitted: Care | undefined;

export const careOfSubmittedForm = (): Care | undefined => submitted;

export async function whileSubmitted(care: Care, submit: () => unknown): Promise<void> {
  submitted = care;
  try {
    await submit();
  } finally {
    if (submitted === care) submitted = undefined;
  }
}

/** For what compares with the record of this moment, which a write may do in place of its form. */
export function noteComparison(): void {
  if (submitted) submitted.looksFirst = true;
}
