import { BasketChoice } from '../../../core/models/basket-product.model';

/** A chosen option with the options chosen below it. */
export interface ChoiceNode {
  choice: BasketChoice;
  nested: ChoiceNode[];
}

/** The platform returns all choices of a line in one list, with their depth in `indent`. */
export function basketChoiceTree(choices: BasketChoice[] | null | undefined): ChoiceNode[] {
  const roots: ChoiceNode[] = [];
  const open: ChoiceNode[] = [];
  for (const choice of choices ?? []) {
    while (open.length && depth(open.at(-1)!.choice) >= depth(choice)) open.pop();
    const node = { choice, nested: [] };
    (open.at(-1)?.nested ?? roots).push(node);
    open.push(node);
  }
  return roots;
}

/** The choices as text: "large, extra cheese (2)" or "combo: drink: cola, side: fries". */
export function choiceText(nodes: ChoiceNode[]): string {
  const words = nodes.map(({ choice, nested }) => {
    const name = choice.name?.toLowerCase() ?? '';
    if (nested.length) return `${name}: ${choiceText(nested)}`;
    return choice.quantity! > 1 ? `${name} (${choice.quantity})` : name;
  });
  return words.join(', ');
}

function depth({ indent }: BasketChoice): number {
  return indent ?? 0;
}
