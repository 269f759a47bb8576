import { browserStorage } from "@/kit/browser/stored";

const KEY = "ksr_shared_computer";

/** Whether the person who signed in said that others use this browser too. */
export const isSharedComputer = (): boolean => browserStorage.read(KEY) === "true";

export const setSharedComputer = (isShared: boolean): void => void browserStorage.write(KEY, String(isShared));
