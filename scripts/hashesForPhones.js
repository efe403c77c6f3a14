const { readFileSync } = require('node:fs');
const { dirname, resolve } = require('node:path');

const LIBRARY = /@noble\/hashes\/.*\.js$/;
const BITWISE = ['|', '&', '^', '<<', '>>', '>>>'];

/** The body of the library's loop for long work. A pause may take long: the next slice starts after it. */
const LOOP = `{
  let start = Date.now();
  for (let index = 0; index < iters; index += 1) {
    cb(index);
    if (Math.abs(Date.now() - start) < tick) continue;
    await new Promise((resolve) => setTimeout(resolve));
    start = Date.now();
  }
}`;

/**
 * A Babel plugin for the hash library. The phones' engine interprets the code: there a call costs as much as ten
 * operations, and each block of a hash calls one-line helpers, such as a rotation, hundreds of times. They are
 * written out in their place. And the library's loop for long work pauses for promises alone, which lets no touch
 * and no timer through: here it pauses for those too.
 */
module.exports = ({ types: t, parseSync, template }) => {
  const helpersByFile = new Map();

  /** Calculates a number and does nothing else. With `params`, of these alone. */
  const isArithmetic = (node, params) =>
    t.isNumericLiteral(node) ||
    (t.isIdentifier(node) && (!params || params.some(({ name }) => name === node.name))) ||
    (t.isUnaryExpression(node, { operator: '~' }) && isArithmetic(node.argument, params)) ||
    (t.isBinaryExpression(node) && isArithmetic(node.left, params) && isArithmetic(node.right, params)) ||
    (t.isMemberExpression(node, { computed: true }) &&
      !params &&
      isArithmetic(node.object) &&
      isArithmetic(node.property));

  /** The functions of a file that only calculate, by name. */
  function readHelpers(file) {
    const known = helpersByFile.get(file);
    if (known) return known;
    const helpers = new Map();
    const { program } = parseSync(readFileSync(file, 'utf8'), { babelrc: false, configFile: false });
    for (const statement of program.body) {
      const declaration = statement.declaration ?? statement;
      for (const { id, init = declaration } of declaration.declarations ?? [declaration]) {
        if (!t.isFunction(init)) continue;
        const [first] = init.body.body ?? [];
        const result = t.isReturnStatement(first) ? first.argument : init.body;
        if (isArithmetic(result, init.params)) helpers.set(id.name, { params: init.params, result });
      }
    }
    helpersByFile.set(file, helpers);
    return helpers;
  }

  /** The helper that is called, as "rotl()" or "u64.add3L()". */
  function findHelper({ node, scope }, filename) {
    const { object = node.callee, property = node.callee } = node.callee;
    const binding = t.isIdentifier(object) ? scope.getBinding(object.name) : undefined;
    const source = binding?.kind === 'module' ? binding.path.parent.source.value : '';
    if (!source.startsWith('./')) return undefined;
    return readHelpers(resolve(dirname(filename), source)).get(property.name);
  }

  /** Bitwise operators cut their operands to 32 bits themselves. */
  const uncut = (node) =>
    t.isBinaryExpression(node) && ['|', '>>>'].includes(node.operator) && node.right.value === 0
      ? node.left
      : node;

  /** The helper's calculation with the arguments in the place of the parameters. */
  function write(node, values) {
    if (t.isIdentifier(node)) return t.cloneNode(values.get(node.name));
    if (t.isUnaryExpression(node)) return t.unaryExpression(node.operator, write(node.argument, values));
    if (!t.isBinaryExpression(node)) return t.cloneNode(node);
    const sides = [node.left, node.right].map((side) =>
      BITWISE.includes(node.operator) ? uncut(write(uncut(side), values)) : write(side, values),
    );
    return t.binaryExpression(node.operator, ...sides);
  }

  const change = {
    CallExpression(path, { filename }) {
      const helper = findHelper(path, filename);
      const args = path.node.arguments;
      if (!helper || !args.every((arg) => isArithmetic(arg))) return;
      const values = new Map(helper.params.map(({ name }, index) => [name, args[index]]));
      path.replaceWith(write(helper.result, values));
    },
    FunctionDeclaration({ node }) {
      if (node.id.name === 'asyncLoop') node.body = template.statement.ast(LOOP);
    },
  };
  return {
    visitor: {
      // Before other plugins turn the imports into something else.
      Program(program, { filename }) {
        if (LIBRARY.test(filename ?? '')) program.traverse(change, { filename });
      },
    },
  };
};
