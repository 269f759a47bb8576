/** What the walkthroughs need of the application: its HTTP client and the cookie that tells one session from another. */
interface WalkthroughConnection {
  http: {
    get: (path: string) => Promise<{ data: unknown }>;
    post: (path: string, body: unknown) => Promise<unknown>;
  };
  sessionCookie: () => string | undefined;
}

interface SeenLoad {
  /** The session and its user; empty while nobody is signed in. */
  identity: string;
  /** The ids that the server reported; null until it answered. */
  seen: Set<string> | null;
  settled: Promise<void>;
}

const LOAD_LIMIT_MS = 4000;
const LOCAL_PREFIX = "__walkthrough_seen__:";

let connection: WalkthroughConnection | null = null;
let latest: SeenLoad | null = null;

/** Called once at start. Without it, marks stay in this browser. */
export function connectWalkthroughs(given: WalkthroughConnection): void {
  connection = given;
}

/** Reads what the user has seen, once per user and session. Never fails: without an answer, this browser's marks count. */
export function hydrateWalkthroughSeen(ownerId?: string | null): Promise<void> {
  const identity = readIdentity(ownerId);
  if (latest?.identity === identity) return latest.settled;
  if (latest) forgetLocalMarks();
  const load: SeenLoad = { identity, seen: null, settled: Promise.resolve() };
  latest = load;
  load.settled = fill(load);
  return load.settled;
}

/** Follows a load that another one overtakes, so that nobody judges by the marks of a user who has left. */
export async function waitForWalkthroughHydration(): Promise<void> {
  let awaited: SeenLoad | null;
  do {
    awaited = latest;
    await awaited?.settled;
  } while (awaited !== latest);
}

export function isWalkthroughSeen(id: string): boolean {
  return latest?.seen?.has(id) || hasLocalMark(id);
}

export function markWalkthroughSeen(id: string): void {
  markLocally(id);
  latest?.seen?.add(id);
  if (latest?.identity) connection?.http.post("me/walkthroughs/seen", { walkthrough_id: id }).catch(() => {});
}

function readIdentity(ownerId?: string | null): string {
  if (ownerId === null) return "";
  try {
    const cookie = connection?.sessionCookie();
    if (!cookie) return "";
    return ownerId === undefined ? cookie : `${cookie}:${ownerId}`;
  } catch {
    return "";
  }
}

async function fill(load: SeenLoad): Promise<void> {
  const ids = load.identity ? await fetchSeen().catch(() => []) : [];
  if (load !== latest) return;
  load.seen = new Set(ids);
  ids.forEach(markLocally);
}

async function fetchSeen(): Promise<string[]> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error("walkthrough hydrate timed out")), LOAD_LIMIT_MS);
  });
  try {
    const answer = await Promise.race([connection?.http.get("me/walkthroughs"), timeout]);
    return readSeenIds(answer?.data);
  } finally {
    clearTimeout(timer);
  }
}

function readSeenIds(body: unknown): string[] {
  const { data } = (body ?? {}) as { data?: { seen?: unknown } };
  return Array.isArray(data?.seen) ? data.seen.filter((id) => typeof id === "string") : [];
}

// Storage may be full, blocked by the browser or absent; the marks then last as long as the page.
function tryStorage<Result>(attempt: () => Result): Result | undefined {
  try {
    return attempt();
  } catch {
    return undefined;
  }
}

const hasLocalMark = (id: string): boolean => tryStorage(() => localStorage.getItem(LOCAL_PREFIX + id)) === "1";

const markLocally = (id: string): void => void tryStorage(() => localStorage.setItem(LOCAL_PREFIX + id, "1"));

function forgetLocalMarks(): void {
  tryStorage(() => {
    const marks = Object.keys(localStorage).filter((key) => key.startsWith(LOCAL_PREFIX));
    for (const key of marks) localStorage.removeItem(key);
  });
}
