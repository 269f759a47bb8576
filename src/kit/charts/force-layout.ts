export const LAYOUT_AREA = { width: 900, height: 560, margin: 40 };

interface LayoutEdge<Id> {
  source: Id;
  target: Id;
  weight: number;
}

interface Body {
  x: number;
  y: number;
  forceX: number;
  forceY: number;
}

const NEAREST = 0.01;

/** Drives two bodies apart along the line between them, by a share of it; a negative one draws them together. */
function push(a: Body, b: Body, dx: number, dy: number, share: number): void {
  a.forceX += dx * share;
  a.forceY += dy * share;
  b.forceX -= dx * share;
  b.forceY -= dy * share;
}

/** Places a network's nodes inside `LAYOUT_AREA`, linked ones near each other; the same input gives the same picture. */
export function forceLayout<Id>(
  nodes: readonly Id[],
  edges: readonly LayoutEdge<Id>[],
  // A round takes the square of the nodes.
  iterations = Math.max(60, Math.min(200, 30_000 / nodes.length)),
): Map<Id, { x: number; y: number }> {
  const { width, height, margin } = LAYOUT_AREA;
  const byNode = new Map(
    nodes.map((node, index): [Id, Body] => {
      const [radius, angle] = [14 * Math.sqrt(index + 0.5), index * Math.PI * (3 - Math.sqrt(5))];
      return [node, { x: radius * Math.cos(angle), y: radius * Math.sin(angle), forceX: 0, forceY: 0 }];
    }),
  );
  const bodies = [...byNode.values()];
  const links = edges.flatMap(({ source, target, weight }) => {
    const [a, b] = [byNode.get(source), byNode.get(target)];
    return a && b && a !== b ? { a, b, weight: weight > 0 ? weight : 0 } : [];
  });
  const heaviest = links.reduce((most, { weight }) => Math.max(most, weight), 0) || 1;
  const ideal = Math.sqrt((width * height) / bodies.length);
  // Many parts without links between them would drift so far apart that each shrinks to a dot.
  const gravity = Math.min(0.5, bodies.length / 120);

  for (let round = 0; round < iterations; round++) {
    for (const body of bodies) [body.forceX, body.forceY] = [-gravity * body.x, -gravity * body.y];
    for (const [i, a] of bodies.entries()) {
      for (let j = i + 1; j < bodies.length; j++) {
        const b = bodies[j]!;
        let [dx, dy] = [a.x - b.x, a.y - b.y];
        if (dx * dx + dy * dy < NEAREST ** 2) [dx, dy] = [NEAREST * (i - j), NEAREST];
        push(a, b, dx, dy, ideal ** 2 / (dx * dx + dy * dy));
      }
    }
    for (const { a, b, weight } of links) {
      const [dx, dy] = [a.x - b.x, a.y - b.y];
      push(a, b, dx, dy, (-Math.hypot(dx, dy) * (0.5 + weight / heaviest)) / ideal);
    }
    const temperature = (width / 10) * (1 - round / iterations);
    for (const body of bodies) {
      const share = Math.min(1, temperature / Math.hypot(body.forceX, body.forceY));
      body.x += body.forceX * share;
      body.y += body.forceY * share;
    }
  }

  function fit(axis: "x" | "y", length: number) {
    const values = bodies.map((body) => body[axis]);
    const [least, most] = [Math.min(...values), Math.max(...values)];
    return (value: number) =>
      length / 2 + ((value - (least + most) / 2) / Math.max(most - least, 1)) * (length - 2 * margin);
  }
  const [fitX, fitY] = [fit("x", width), fit("y", height)];
  return new Map([...byNode].map(([node, { x, y }]) => [node, { x: fitX(x), y: fitY(y) }]));
}
