// The tools that a desktop run offers the model, in the words that the model reads.
import type { ClientToolDeclaration } from "../../../src/assistant/protocol/turn-protocol";

function tool<const Name extends string>(
  name: Name,
  description: string,
  properties: Record<string, object> = {},
  required?: string[],
): ClientToolDeclaration & { name: Name } {
  const input_schema = {
    type: "object",
    properties,
    ...(required && { required }),
    additionalProperties: false,
  } as const;
  return { name, description, input_schema };
}

const text = (description: string) => ({ type: "string", description });
const tab_id = text("Tab id from desktop_list_tabs.");

export const DESKTOP_TOOLS = [
  tool(
    "desktop_list_tabs",
    "List every tab currently open in the Kestrune desktop window. Returns each tab's id, title, and URL plus the id of the active tab. Use this before switch/close to pick the right tab.",
  ),
  tool(
    "desktop_open_tab",
    `Open a new tab in the Kestrune desktop window. Optionally provide a dashboard-relative path (e.g. "/brand/123/events") to load. Returns the new tab's id. Note: the agent's computer-use stays pinned to the tab where the run started — open_tab is for setting up tabs the user will use, not for the agent to drive.`,
    {
      path: text(
        'Dashboard-relative path starting with "/". Defaults to the dashboard root. Absolute URLs are rejected.',
      ),
    },
  ),
  tool(
    "desktop_switch_tab",
    "Make a different tab active in the desktop window. Takes the tab id from desktop_list_tabs. The agent's computer-use does NOT follow the switch — it stays on the original tab. Useful for surfacing tabs to the user.",
    { tab_id },
    ["tab_id"],
  ),
  tool(
    "desktop_close_tab",
    "Close a tab in the desktop window. Takes the tab id from desktop_list_tabs. Refuses to close the tab the agent is currently driving — that would orphan the run.",
    { tab_id },
    ["tab_id"],
  ),
  tool(
    "desktop_navigate",
    'Navigate the tab the agent is driving to a dashboard-relative path (e.g. "/brand/123/events"). This is the right tool when the agent needs to work on a different dashboard page. Absolute URLs are rejected.',
    { path: text('Dashboard-relative path starting with "/".') },
    ["path"],
  ),
  tool("desktop_back", "Navigate the agent's tab one step back in its history (like the browser back button)."),
  tool("desktop_forward", "Navigate the agent's tab one step forward in its history."),
  tool(
    "desktop_reload",
    "Reload the agent's tab. Use sparingly — most state updates come from user-action handlers rather than a hard reload.",
  ),
];

const selector = text("A CSS selector, such as one that page_read gave.");

export const PAGE_TOOLS = [
  tool("page_read", "Read the page: its text, and its links, buttons and fields with a selector for each."),
  tool("page_click", "Click a link, button or other control of the page.", { selector }, ["selector"]),
  tool(
    "page_fill",
    "Replace the text of a field, or choose the option of a list by its value or its words.",
    { selector, value: text("The new value.") },
    ["selector", "value"],
  ),
  tool("page_submit", "Send a form, once the user has approved it. Without a selector, the form in use.", { selector }),
];

const pair = { type: "array", items: { type: "number" }, minItems: 2, maxItems: 2 };

const COMPUTER_TOOL = tool(
  "computer",
  "Look at the tab and use its mouse and keyboard. Coordinates are pixels of the last screenshot.",
  {
    action: {
      type: "string",
      enum: [
        "screenshot",
        "left_click",
        "right_click",
        "middle_click",
        "double_click",
        "triple_click",
        "mouse_move",
        "left_click_drag",
        "type",
        "key",
        "hold_key",
        "scroll",
        "wait",
        "cursor_position",
      ],
    },
    coordinate: pair,
    start_coordinate: pair,
    text: text('What to type, or a key such as "ctrl+a".'),
    scroll_direction: { type: "string", enum: ["up", "down", "left", "right"] },
    scroll_amount: { type: "number" },
    duration: { type: "number", description: "In seconds." },
  },
  ["action"],
);

const HELP_TOOL = tool(
  "request_help",
  "Ask the user for something that only they know or can do, and wait for their answer in their own words.",
  { question: text("What you need."), context: text("Why you need it.") },
  ["question"],
);

/** The server declares the clarification card and the file tools itself, as the web dashboard has them too. */
export const CLIENT_TOOLS: ClientToolDeclaration[] = [COMPUTER_TOOL, ...DESKTOP_TOOLS, ...PAGE_TOOLS, HELP_TOOL];
