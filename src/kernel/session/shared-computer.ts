const KEY = "ksr_shared_computer";

/** Whether the person who signed in said that others use this browser too. */
export function isSharedComputer(): boolean {
  try {
    return localStorage.getItem(KEY) === "true";
  } catch {
    return false;
  }
}

export function setSharedComputer(isShared: boolean): void {
  try {
    localStorage.setItem(KEY, String(isShared));
  } catch {
    // A browser without storage keeps nothing for the next person either.
  }
}
