import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';

const shared = ['records', 'settings', 'curriculum-tables', 'common'];
const belowPages = [...shared, 'rules', 'provider', 'runtime'];

/** What the code in each folder of `src/` may import beside its own: pages → provider → rules → records. */
const arrows: Readonly<Record<string, readonly string[]>> = {
  rules: shared,
  provider: [...shared, 'rules'],
  site: [...belowPages, 'portal', 'mobile', 'operational'],
  runtime: belowPages,
  portal: belowPages,
  mobile: belowPages,
  operational: [...belowPages, 'mobile'],
  ...Object.fromEntries(shared.map((name) => [name, shared])),
};

/** The folders of the portal that every area stands on. All others are areas. */
const portalGround = ['frame', 'kit'];

/** Why a file must not import another; nothing where it may. Both are named from the project's root, without ending. */
export function refusal(file: string, imported: string): string | undefined {
  const [root, layer = '', ...inLayer] = file.split('/');
  const [otherRoot, otherLayer = '', ...inOtherLayer] = imported.split('/');
  if (root === 'host') return otherRoot === 'tools' ? 'host/ does not import tools/' : undefined;
  if (root !== 'src') return undefined;
  if (otherRoot !== 'src') return `src/ does not import ${otherRoot}/`;
  if (layer !== otherLayer) {
    return arrows[layer]?.includes(otherLayer) ? undefined : `${layer} does not import ${otherLayer}`;
  }
  // The files that stand directly in portal/ put the areas together.
  if (layer !== 'portal' || inLayer.length < 2 || inOtherLayer.length < 2) return undefined;
  const [[room], [otherRoom = '']] = [inLayer, inOtherLayer];
  if (room === otherRoom || portalGround.includes(otherRoom)) return undefined;
  return `portal/${room} does not import the area ${otherRoom}; what both need belongs to the kit or the rules`;
}

const relativeImport = /(?:\bfrom |\bimport[ (])'(\.[^']*)'/g;

/** Every import against the arrows, with its place. Tests may reach wherever they need to. */
export function importFaults(): string[] {
  return ['src', 'host']
    .flatMap((root) => readdirSync(root, { recursive: true }).map((file) => `${root}/${file}`))
    .filter((file) => /(?<!\.test|\.d)\.ts$/.test(file))
    .flatMap((file) => faultsOf(file.replaceAll('\\', '/')));
}

function faultsOf(file: string): string[] {
  const source = readFileSync(file, 'utf8');
  return [...source.matchAll(relativeImport)].flatMap(({ 1: path = '', index }) => {
    const reason = refusal(file.slice(0, -3), posix.join(posix.dirname(file), path));
    return reason
      ? [`${file}:${source.slice(0, index).split('\n').length}: ${reason} (tools/checks/arrows.ts)`]
      : [];
  });
}
